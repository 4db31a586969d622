package com.velmora.app;

import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedInstanceState) {
        registerPlugin(AlipayPlugin.class);
        registerPlugin(HandheldPlugin.class);
        registerPlugin(PhonePlugin.class);
        registerPlugin(ReceiptPrinterPlugin.class);
        registerPlugin(SocketsPlugin.class);
        super.onCreate(savedInstanceState);
    }
}
