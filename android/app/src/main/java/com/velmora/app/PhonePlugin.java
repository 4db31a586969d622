package com.velmora.app;

import android.app.Activity;
import android.app.NotificationChannel;
import android.app.NotificationManager;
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
import java.util.Set;

/** What the app asks of the phone itself. */
@CapacitorPlugin(name = "Phone")
public class PhonePlugin extends Plugin {

    private static final int GRANTED = 1;
    private static final int REFUSED = 0;
    private static final int REFUSED_FOR_EVER = -1;

    private ActivityResultLauncher<String> question;
    private PluginCall asking;

    @Override
    public void load() {
        question = bridge.registerForActivityResult(new ActivityResultContracts.RequestPermission(), this::answered);
    }

    private void answered(boolean granted) {
        if (asking == null) return;
        // Android says whether it would ask again only after a refusal.
        boolean again = ActivityCompat.shouldShowRequestPermissionRationale(getActivity(), nameIn(asking));
        answer(asking, granted ? GRANTED : again ? REFUSED : REFUSED_FOR_EVER);
        asking = null;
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
        if (ContextCompat.checkSelfPermission(getContext(), name) == PackageManager.PERMISSION_GRANTED) {
            answer(call, GRANTED);
        } else if (asking != null) {
            call.reject("another question is open");
        } else {
            asking = call;
            getActivity().runOnUiThread(() -> question.launch(name));
        }
    }

    @PluginMethod
    public void pickContact(PluginCall call) {
        startActivityForResult(call, new Intent(Intent.ACTION_PICK, Phone.CONTENT_URI), "picked");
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
            String phone = entry.getString(1) == null ? "" : entry.getString(1).replaceAll("\\s", "");
            JSObject contact = new JSObject().put("name", entry.getString(0)).put("phone", phone);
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
        PackageInfo found = packages.getPackageArchiveInfo(file.getPath(), signing());
        if (found == null || !name.equals(found.packageName)) return false;
        try {
            Set<Signature> signers = signersOf(found);
            return !signers.isEmpty() && signers.equals(signersOf(packages.getPackageInfo(name, signing())));
        } catch (PackageManager.NameNotFoundException impossible) {
            return false;
        }
    }

    @SuppressWarnings("deprecation")
    private static int signing() {
        return Build.VERSION.SDK_INT >= Build.VERSION_CODES.P
            ? PackageManager.GET_SIGNING_CERTIFICATES
            : PackageManager.GET_SIGNATURES;
    }

    @SuppressWarnings("deprecation")
    private static Set<Signature> signersOf(PackageInfo found) {
        Signature[] signers = found.signatures;
        if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.P)
            signers = found.signingInfo == null ? null : found.signingInfo.getApkContentsSigners();
        return signers == null ? Collections.emptySet() : new HashSet<>(Arrays.asList(signers));
    }
}
