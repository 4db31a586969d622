package com.velmora.app;

import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import androidx.core.content.ContextCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** The scanner of handhelds, which sends each code to all apps. */
@CapacitorPlugin(name = "Handheld")
public class HandheldPlugin extends Plugin {

    private static final String TRIGGER = "android.intent.action.SCAN_KEY.down";
    private static final String CODE = "com.wmtest.action";
    private static final String CODE_TEXT = "com.wmtest.key";

    private final BroadcastReceiver receiver = new BroadcastReceiver() {
        @Override
        public void onReceive(Context context, Intent intent) {
            String code = intent.getStringExtra(CODE_TEXT);
            if (code != null) notifyListeners("code", new JSObject().put("code", code));
        }
    };

    @Override
    public void load() {
        // The scanner is an app of its own.
        ContextCompat.registerReceiver(
            getContext(),
            receiver,
            new IntentFilter(CODE),
            ContextCompat.RECEIVER_EXPORTED
        );
    }

    @Override
    protected void handleOnDestroy() {
        getContext().unregisterReceiver(receiver);
    }

    @PluginMethod
    public void start(PluginCall call) {
        getContext().sendBroadcast(new Intent(TRIGGER));
        call.resolve();
    }
}
