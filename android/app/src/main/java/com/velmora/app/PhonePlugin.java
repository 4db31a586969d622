package com.velmora.app;

import static android.Manifest.permission.ACCESS_COARSE_LOCATION;
import static android.Manifest.permission.ACCESS_FINE_LOCATION;

import android.app.Activity;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.content.ActivityNotFoundException;
import android.content.ContentResolver;
import android.content.Intent;
import android.content.pm.PackageInfo;
import android.content.pm.PackageManager;
import android.content.pm.Signature;
import android.database.Cursor;
import android.media.AudioAttributes;
import android.net.Uri;
import android.os.Build;
import android.provider.ContactsContract.CommonDataKinds.Phone;
import android.view.Window;
import android.view.WindowManager;
import androidx.activity.result.ActivityResult;
import androidx.activity.result.ActivityResultLauncher;
import androidx.activity.result.contract.ActivityResultContracts;
import androidx.core.app.ActivityCompat;
import androidx.core.content.ContextCompat;
import androidx.core.content.FileProvider;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.ActivityCallback;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.util.Arrays;
import java.util.Collections;
import java.util.HashSet;
import java.util.Map;
import java.util.Set;

/** What the app asks of the phone itself. */
@CapacitorPlugin(name = "Phone")
public class PhonePlugin extends Plugin {

    /** The record of a tapped notice, among the extras of the intent that opens the app. */
    static final String NOTICE = "com.velmora.app.notice";

    private static final int GRANTED = 1;
    private static final int REFUSED = 0;
    private static final int REFUSED_FOR_EVER = -1;

    private ActivityResultLauncher<String[]> question;
    private PluginCall asking;

    @Override
    public void load() {
        question = bridge.registerForActivityResult(
            new ActivityResultContracts.RequestMultiplePermissions(),
            this::answered
        );
    }

    /** The app may just be starting: the notice waits until somebody listens. */
    @Override
    protected void handleOnNewIntent(Intent intent) {
        String notice = intent.getStringExtra(NOTICE);
        if (notice != null) notifyListeners("notice", new JSObject().put("extras", notice), true);
    }

    private void ask() {
        String name = nameIn(asking);
        // Android leaves a question for the exact position alone unasked.
        question.launch(
            name.equals(ACCESS_FINE_LOCATION) ? new String[] { name, ACCESS_COARSE_LOCATION } : new String[] { name }
        );
    }

    private void answered(Map<String, Boolean> answers) {
        if (asking == null) return;
        if (answers.isEmpty()) {
            // Nobody was asked: another plugin's question is still open.
            bridge.getWebView().postDelayed(this::ask, 500);
            return;
        }
        String name = nameIn(asking);
        // Android says whether it would ask again only after a refusal.
        boolean again = ActivityCompat.shouldShowRequestPermissionRationale(getActivity(), name);
        answer(asking, isGranted(name) ? GRANTED : again ? REFUSED : REFUSED_FOR_EVER);
        asking = null;
    }

    /** The user may grant a rough position alone. */
    private boolean isGranted(String name) {
        return has(name) || (name.equals(ACCESS_FINE_LOCATION) && has(ACCESS_COARSE_LOCATION));
    }

    private boolean has(String name) {
        return ContextCompat.checkSelfPermission(getContext(), name) == PackageManager.PERMISSION_GRANTED;
    }

    private static String nameIn(PluginCall call) {
        return "android.permission." + call.getString("name", "");
    }

    private static void answer(PluginCall call, int answer) {
        call.resolve(new JSObject().put("answer", answer));
    }

    @PluginMethod
    public void permission(PluginCall call) {
        String name = nameIn(call);
        if (isGranted(name)) {
            answer(call, GRANTED);
        } else if (asking != null) {
            call.reject("another question is open");
        } else {
            asking = call;
            getActivity().runOnUiThread(this::ask);
        }
    }

    @PluginMethod
    public void pickContact(PluginCall call) {
        try {
            startActivityForResult(call, new Intent(Intent.ACTION_PICK, Phone.CONTENT_URI), "picked");
        } catch (ActivityNotFoundException problem) {
            call.reject("this phone has no address book");
        }
    }

    /** The chosen entry may be read without leave for the whole address book. */
    @ActivityCallback
    private void picked(PluginCall call, ActivityResult result) {
        if (call == null) return;
        Intent data = result.getData();
        if (result.getResultCode() != Activity.RESULT_OK || data == null || data.getData() == null) {
            call.resolve();
            return;
        }
        ContentResolver book = getContext().getContentResolver();
        String[] wanted = { Phone.DISPLAY_NAME, Phone.NUMBER };
        try (Cursor entry = book.query(data.getData(), wanted, null, null, null)) {
            if (entry == null || !entry.moveToFirst()) {
                call.reject("the entry can't be read");
                return;
            }
            JSObject contact = new JSObject().put("name", entry.getString(0)).put("phone", entry.getString(1));
            call.resolve(new JSObject().put("contact", contact));
        }
    }

    @PluginMethod
    public void makeChannel(PluginCall call) {
        if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.O) {
            NotificationChannel channel = new NotificationChannel(
                call.getString("id"),
                call.getString("name"),
                call.getInt("importance", NotificationManager.IMPORTANCE_DEFAULT)
            );
            channel.setDescription(call.getString("description"));
            String sound = call.getString("sound");
            if (sound != null) {
                Uri address = Uri.parse("android.resource://" + getContext().getPackageName() + "/raw/" + sound);
                AudioAttributes use = new AudioAttributes.Builder()
                    .setUsage(AudioAttributes.USAGE_NOTIFICATION)
                    .build();
                channel.setSound(address, use);
            }
            getContext().getSystemService(NotificationManager.class).createNotificationChannel(channel);
        }
        call.resolve();
    }

    @PluginMethod
    public void install(PluginCall call) {
        String path = Uri.parse(call.getString("path", "")).getPath();
        File file = new File(path == null ? "" : path);
        if (!isOwn(file)) {
            call.reject("this is no package of the app");
            return;
        }
        String files = getContext().getPackageName() + ".fileprovider";
        Intent installer = new Intent(Intent.ACTION_VIEW)
            .setDataAndType(
                FileProvider.getUriForFile(getContext(), files, file),
                "application/vnd.android.package-archive"
            )
            .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION | Intent.FLAG_ACTIVITY_NEW_TASK);
        getContext().startActivity(installer);
        call.resolve();
    }

    /** The same name, signed by the same maker. */
    private boolean isOwn(File file) {
        PackageManager packages = getContext().getPackageManager();
        String name = getContext().getPackageName();
        PackageInfo found = packages.getPackageArchiveInfo(file.getPath(), SIGNATURES);
        if (found == null || !name.equals(found.packageName)) return false;
        try {
            Set<Signature> signers = signersOf(found);
            return !signers.isEmpty() && signers.equals(signersOf(packages.getPackageInfo(name, SIGNATURES)));
        } catch (PackageManager.NameNotFoundException impossible) {
            return false;
        }
    }

    /** Its successor reads none from a file on some Androids. */
    @SuppressWarnings("deprecation")
    private static final int SIGNATURES = PackageManager.GET_SIGNATURES;

    @SuppressWarnings("deprecation")
    private static Set<Signature> signersOf(PackageInfo found) {
        return found.signatures == null ? Collections.emptySet() : new HashSet<>(Arrays.asList(found.signatures));
    }

    @PluginMethod
    public void keepAwake(PluginCall call) {
        boolean on = call.getBoolean("on", false);
        getActivity().runOnUiThread(() -> {
            Window window = getActivity().getWindow();
            if (on) window.addFlags(WindowManager.LayoutParams.FLAG_KEEP_SCREEN_ON);
            else window.clearFlags(WindowManager.LayoutParams.FLAG_KEEP_SCREEN_ON);
            call.resolve();
        });
    }
}
