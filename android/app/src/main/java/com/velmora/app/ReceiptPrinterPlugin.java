package com.velmora.app;

import android.Manifest;
import android.annotation.SuppressLint;
import android.bluetooth.BluetoothAdapter;
import android.bluetooth.BluetoothClass;
import android.bluetooth.BluetoothDevice;
import android.bluetooth.BluetoothManager;
import android.bluetooth.BluetoothSocket;
import android.os.Build;
import android.util.Base64;
import com.getcapacitor.PermissionState;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import com.getcapacitor.annotation.PermissionCallback;
import java.io.IOException;
import java.util.UUID;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/** The till's ESC/POS printer: the one that the phone has been paired with in its settings. */
@CapacitorPlugin(
    name = "ReceiptPrinter",
    permissions = @Permission(alias = ReceiptPrinterPlugin.NEARBY, strings = { Manifest.permission.BLUETOOTH_CONNECT })
)
@SuppressLint("MissingPermission")
public class ReceiptPrinterPlugin extends Plugin {

    static final String NEARBY = "nearby";

    private static final UUID SERIAL_PORT = UUID.fromString("00001101-0000-1000-8000-00805F9B34FB");

    /** A printer may keep it waiting for long, which the common thread of all plugins can't afford. */
    private final ExecutorService worker = Executors.newSingleThreadExecutor();
    private BluetoothSocket printer;

    @PluginMethod
    public void connect(PluginCall call) {
        boolean asks = Build.VERSION.SDK_INT >= Build.VERSION_CODES.S;
        if (asks && getPermissionState(NEARBY) != PermissionState.GRANTED) requestPermissionForAlias(NEARBY, call, "answered");
        else worker.execute(() -> reach(call));
    }

    @PermissionCallback
    private void answered(PluginCall call) {
        if (getPermissionState(NEARBY) == PermissionState.GRANTED) worker.execute(() -> reach(call));
        else call.reject("no leave to use Bluetooth");
    }

    private void reach(PluginCall call) {
        try {
            if (printer == null || !printer.isConnected()) printer = open();
            call.resolve();
        } catch (IOException | SecurityException problem) {
            call.reject(problem.getMessage());
        }
    }

    private BluetoothSocket open() throws IOException {
        BluetoothAdapter adapter = getContext().getSystemService(BluetoothManager.class).getAdapter();
        if (adapter == null || !adapter.isEnabled()) throw new IOException("Bluetooth is off");
        for (BluetoothDevice device : adapter.getBondedDevices()) {
            BluetoothClass kind = device.getBluetoothClass();
            if (kind == null || kind.getMajorDeviceClass() != BluetoothClass.Device.Major.IMAGING) continue;
            BluetoothSocket socket = device.createRfcommSocketToServiceRecord(SERIAL_PORT);
            try {
                socket.connect();
                return socket;
            } catch (IOException problem) {
                // Another paired printer may be the one that is switched on.
                socket.close();
            }
        }
        throw new IOException("no paired printer answers");
    }

    @PluginMethod
    public void print(PluginCall call) {
        byte[] commands = Base64.decode(call.getString("commands", ""), Base64.DEFAULT);
        worker.execute(() -> {
            try {
                try {
                    send(commands);
                } catch (IOException gone) {
                    // A printer that was off for a while still counts as connected until something is sent.
                    forget();
                    send(commands);
                }
                call.resolve();
            } catch (IOException | SecurityException problem) {
                forget();
                call.reject(problem.getMessage());
            }
        });
    }

    private void send(byte[] commands) throws IOException {
        if (printer == null) printer = open();
        printer.getOutputStream().write(commands);
    }

    @Override
    protected void handleOnDestroy() {
        worker.execute(this::forget);
        worker.shutdown();
    }

    private void forget() {
        try {
            if (printer != null) printer.close();
        } catch (IOException ignored) {
            // It is gone either way.
        }
        printer = null;
    }
}
