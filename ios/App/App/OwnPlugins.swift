import Capacitor
import ContactsUI
import WebKit

#if canImport(AlipaySDK)
import AlipaySDK
#endif

/// The web view with the plugins that only this app has.
class AppViewController: CAPBridgeViewController {
    override open func capacitorDidLoad() {
        bridge?.registerPluginInstance(AlipayPlugin())
        bridge?.registerPluginInstance(PhonePlugin())
        bridge?.registerPluginInstance(SocketsPlugin())
        answerOnlyTheApp()
    }

    /// A page that the app shows within itself could ask for contacts and files otherwise.
    private func answerOnlyTheApp() {
        guard let webView = webView, let bridge = webView.navigationDelegate as? WKScriptMessageHandler else { return }
        let controller = webView.configuration.userContentController
        controller.removeScriptMessageHandler(forName: "bridge")
        controller.add(MainFrame(bridge), name: "bridge")
    }
}

/// Hands on what the app's own page says, and nothing from frames within it.
class MainFrame: NSObject, WKScriptMessageHandler {
    private weak var handler: WKScriptMessageHandler?

    init(_ handler: WKScriptMessageHandler) {
        self.handler = handler
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        if message.frameInfo.isMainFrame { handler?.userContentController(controller, didReceive: message) }
    }
}

/// Sockets with the login as a header.
class SocketsPlugin: CAPPlugin, CAPBridgedPlugin, URLSessionWebSocketDelegate {
    let identifier = "SocketsPlugin"
    let jsName = "Sockets"
    let pluginMethods = [
        CAPPluginMethod(name: "open", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "send", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "close", returnType: CAPPluginReturnPromise)
    ]

    /// All that happens to the sockets happens in its queue.
    private let queue = OperationQueue()
    private lazy var session = URLSession(configuration: .default, delegate: self, delegateQueue: queue)
    private var sockets: [String: URLSessionWebSocketTask] = [:]

    override func load() {
        queue.maxConcurrentOperationCount = 1
    }

    private func tell(_ id: String, _ type: String, _ text: String = "") {
        notifyListeners("socket", data: ["id": id, "type": type, "text": text])
    }

    private func end(_ id: String) {
        // The two ends may both report it.
        if sockets.removeValue(forKey: id) != nil { tell(id, "close") }
    }

    private func idOf(_ task: URLSessionTask) -> String? {
        sockets.first { $0.value === task }?.key
    }

    @objc func open(_ call: CAPPluginCall) {
        guard let id = call.getString("id"), let url = URL(string: call.getString("url", "")) else {
            return call.reject("no address")
        }
        var request = URLRequest(url: url)
        request.setValue(call.getString("authorization"), forHTTPHeaderField: "Authorization")
        queue.addOperation {
            let socket = self.session.webSocketTask(with: request)
            self.sockets[id] = socket
            socket.resume()
            self.hear(socket, id)
            call.resolve()
        }
    }

    private func hear(_ socket: URLSessionWebSocketTask, _ id: String) {
        socket.receive { result in
            self.queue.addOperation {
                // Its end is reported to the session.
                guard case .success(let message) = result else { return }
                if case .string(let text) = message { self.tell(id, "message", text) }
                self.hear(socket, id)
            }
        }
    }

    @objc func send(_ call: CAPPluginCall) {
        queue.addOperation {
            guard let socket = self.sockets[call.getString("id", "")] else {
                return call.reject("the socket is closed")
            }
            socket.send(.string(call.getString("text", ""))) { problem in
                if let problem = problem { call.reject(problem.localizedDescription) } else { call.resolve() }
            }
        }
    }

    @objc func close(_ call: CAPPluginCall) {
        queue.addOperation {
            self.sockets[call.getString("id", "")]?.cancel(with: .normalClosure, reason: nil)
            call.resolve()
        }
    }

    func urlSession(_ session: URLSession, webSocketTask: URLSessionWebSocketTask, didOpenWithProtocol protocol: String?) {
        if let id = idOf(webSocketTask) { tell(id, "open") }
    }

    func urlSession(
        _ session: URLSession, webSocketTask: URLSessionWebSocketTask,
        didCloseWith closeCode: URLSessionWebSocketTask.CloseCode, reason: Data?
    ) {
        if let id = idOf(webSocketTask) { end(id) }
    }

    func urlSession(_ session: URLSession, task: URLSessionTask, didCompleteWithError error: Error?) {
        guard let id = idOf(task) else { return }
        if let error = error { tell(id, "error", error.localizedDescription) }
        end(id)
    }
}

/// What the app asks of the phone itself.
class PhonePlugin: CAPPlugin, CAPBridgedPlugin, CNContactPickerDelegate {
    let identifier = "PhonePlugin"
    let jsName = "Phone"
    let pluginMethods = [
        CAPPluginMethod(name: "pickContact", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "keepAwake", returnType: CAPPluginReturnPromise)
    ]

    /// The notice whose tap has started the app, before anybody could listen.
    static var notice: [AnyHashable: Any]?
    private var picking: CAPPluginCall?

    override func load() {
        guard let notice = PhonePlugin.notice else { return }
        notifyListeners("notice", data: ["extras": notice], retainUntilConsumed: true)
    }

    @objc func keepAwake(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            UIApplication.shared.isIdleTimerDisabled = call.getBool("on", false)
            call.resolve()
        }
    }

    @objc func pickContact(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            self.picking?.resolve()
            self.picking = call
            let picker = CNContactPickerViewController()
            picker.displayedPropertyKeys = [CNContactPhoneNumbersKey]
            picker.delegate = self
            self.bridge?.viewController?.present(picker, animated: true)
        }
    }

    /// Somebody may have several numbers: the user taps one.
    func contactPicker(_ picker: CNContactPickerViewController, didSelect property: CNContactProperty) {
        let phone = (property.value as? CNPhoneNumber)?.stringValue ?? ""
        let name = CNContactFormatter.string(from: property.contact, style: .fullName) ?? ""
        picking?.resolve(["contact": ["name": name, "phone": phone]])
        picking = nil
    }

    func contactPickerDidCancel(_ picker: CNContactPickerViewController) {
        picking?.resolve()
        picking = nil
    }
}

/// Alipay's library comes from its maker and is added to the project by hand.
class AlipayPlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "AlipayPlugin"
    let jsName = "Alipay"
    let pluginMethods = [CAPPluginMethod(name: "pay", returnType: CAPPluginReturnPromise)]

    #if canImport(AlipaySDK)
    private var paying: CAPPluginCall?

    override func load() {
        NotificationCenter.default.addObserver(
            self, selector: #selector(opened), name: .capacitorOpenURL, object: nil)
    }

    @objc func pay(_ call: CAPPluginCall) {
        paying = call
        DispatchQueue.main.async {
            AlipaySDK.defaultService().payOrder(call.getString("order", ""), fromScheme: "velmora", callback: self.answer)
        }
    }

    /// Alipay opens this app again with its answer.
    @objc private func opened(_ notice: Notification) {
        guard let url = (notice.object as? [String: Any])?["url"] as? URL, url.host == "safepay" else { return }
        AlipaySDK.defaultService().processOrder(withPaymentResult: url, standbyCallback: answer)
    }

    private func answer(_ result: [AnyHashable: Any]?) {
        paying?.resolve(["status": "\(result?["resultStatus"] ?? "")"])
        paying = nil
    }
    #else
    @objc func pay(_ call: CAPPluginCall) {
        call.unavailable("this build has no Alipay")
    }
    #endif
}
