package com.velmora.app;

import androidx.annotation.NonNull;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.TimeUnit;
import okhttp3.OkHttpClient;
import okhttp3.Request;
import okhttp3.Response;
import okhttp3.WebSocket;
import okhttp3.WebSocketListener;

/** Sockets with the login as a header. */
@CapacitorPlugin(name = "Sockets")
public class SocketsPlugin extends Plugin {

    private static final int NORMAL = 1000;

    /** Without pings a connection that weak signal has broken counts as open for many minutes. */
    private final OkHttpClient client = new OkHttpClient.Builder().pingInterval(20, TimeUnit.SECONDS).build();
    private final Map<String, WebSocket> open = new ConcurrentHashMap<>();

    @PluginMethod
    public void open(PluginCall call) {
        String id = call.getString("id", "");
        Request request;
        try {
            request = new Request.Builder()
                .url(call.getString("url", ""))
                .header("Authorization", call.getString("authorization", ""))
                .build();
        } catch (IllegalArgumentException problem) {
            call.reject(problem.getMessage());
            return;
        }
        // One that fails at once must not be noted down after its end.
        synchronized (open) {
            open.put(id, client.newWebSocket(request, new Listener(id)));
        }
        call.resolve();
    }

    @PluginMethod
    public void send(PluginCall call) {
        WebSocket socket = open.get(call.getString("id", ""));
        if (socket != null && socket.send(call.getString("text", ""))) call.resolve();
        else call.reject("the socket is closed");
    }

    @PluginMethod
    public void close(PluginCall call) {
        WebSocket socket = open.get(call.getString("id", ""));
        if (socket != null) socket.close(NORMAL, null);
        call.resolve();
    }

    @Override
    protected void handleOnDestroy() {
        for (WebSocket socket : open.values()) socket.cancel();
    }

    private class Listener extends WebSocketListener {

        private final String id;

        Listener(String id) {
            this.id = id;
        }

        private void tell(String type, String text) {
            notifyListeners("socket", new JSObject().put("id", id).put("type", type).put("text", text));
        }

        private void end() {
            // The two ends may both report it.
            synchronized (open) {
                if (open.remove(id) == null) return;
            }
            tell("close", null);
        }

        @Override
        public void onOpen(@NonNull WebSocket socket, @NonNull Response response) {
            tell("open", null);
        }

        @Override
        public void onMessage(@NonNull WebSocket socket, @NonNull String text) {
            tell("message", text);
        }

        @Override
        public void onClosing(@NonNull WebSocket socket, int code, @NonNull String reason) {
            socket.close(NORMAL, null);
            end();
        }

        @Override
        public void onClosed(@NonNull WebSocket socket, int code, @NonNull String reason) {
            end();
        }

        @Override
        public void onFailure(@NonNull WebSocket socket, @NonNull Throwable problem, Response response) {
            tell("error", problem.getMessage());
            end();
        }
    }
}
