package com.velmora.app;

import android.content.Context;
import android.content.Intent;
import cn.jpush.android.api.NotificationMessage;
import com.capacitor.jpush.PushMessageReceiver;

/** Opens the app when a notice is tapped, which the push service leaves to it; PhonePlugin passes the notice on. */
public class NoticeReceiver extends PushMessageReceiver {

    @Override
    public void onNotifyMessageOpened(Context context, NotificationMessage notice) {
        Intent app = new Intent(context, MainActivity.class)
            .putExtra(PhonePlugin.NOTICE, notice.notificationExtras)
            .addFlags(Intent.FLAG_ACTIVITY_NEW_TASK);
        context.startActivity(app);
    }
}
