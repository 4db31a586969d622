package com.velmora.app;

import com.alipay.sdk.app.PayTask;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.Map;

@CapacitorPlugin(name = "Alipay")
public class AlipayPlugin extends Plugin {

    @PluginMethod
    public void pay(PluginCall call) {
        String order = call.getString("order");
        if (order == null) {
            call.reject("no order");
            return;
        }
        // It returns only when the user has come back: all other plugins would wait in their common thread.
        new Thread(() -> {
            Map<String, String> result = new PayTask(getActivity()).payV2(order, true);
            call.resolve(new JSObject().put("status", result.get("resultStatus")));
        }).start();
    }
}
