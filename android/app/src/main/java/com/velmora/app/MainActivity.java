package com.velmora.app;

import android.content.Intent;
import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedInstanceState) {
        // Whoever comes back to an app that the system has ended followed the notice when it was new.
        boolean again = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (again || savedInstanceState != null) getIntent().removeExtra(PhonePlugin.NOTICE);
        registerPlugin(AlipayPlugin.class);
        registerPlugin(HandheldPlugin.class);
        registerPlugin(PhonePlugin.class);
        registerPlugin(ReceiptPrinterPlugin.class);
        registerPlugin(SocketsPlugin.class);
        super.onCreate(savedInstanceState);
    }
}
