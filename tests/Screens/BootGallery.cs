using Korval.Boot.Start;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>The way in: gate, login, registration, and the boxes that every screen shows.</summary>
internal static class BootGallery
{
    private const string LongText = """
        - Xác thực số điện thoại để bảo mật tài khoản và kích hoạt VIP
        - Tặng ngay 2000 Chip sau khi xác thực thành công
        - Nhận miễn phí VQMM hàng ngày
        (*)Phí: 1000 vnđ
        """;

    public static readonly Entry[] Entries =
    [
        Gate("gate-loading", client =>
        {
            client.Server.On("APP.MAINTAIN", static (_, _) => { });
            client.Host.Advance(1);
        }),
        new("between-screens", client =>
        {
            client.Host.Show(ScreenTransition.LoadingPicture()).Get<LoadingBar>("loading").Show("Đang tải", -1);
            client.Host.Advance(0.7);
        }),
        Gate("gate-login", client =>
        {
            Open(client);
            client.Host.Type("log/name", "maytrang");
            client.Host.Find("log/password").Get<TextField>().Text = "matkhau1";
        }),
        Gate("gate-login-empty", client =>
        {
            Open(client);
            client.Host.Click("log/enter");
        }),
        Gate("gate-login-waiting", client =>
        {
            Open(client);
            client.Server.On("LOGIN_EX", static (_, _) => { });
            Log(client, "maytrang", "matkhau1");
            client.Host.Advance(0.5);
        }),
        Gate("gate-login-wrong", client =>
        {
            Open(client);
            Log(client, "maytrang", "saimatkhau");
            client.Host.Advance(0.5);
        }),
        Gate("gate-register", client => Register(client, "maytr", "matkhau1", "")),
        Gate("gate-register-accent", client => Register(client, "maytrang", "mật khẩu", "mật khẩu")),
        Gate("gate-register-differs", client => Register(client, "maytrang", "matkhau1", "matkhau2")),
        Box("message", panels => panels.showError("Nạp thành công 500,000 Gold.\nChúc bạn chơi vui!")),
        Box("message-long", panels => panels.showError(string.Join(' ', Enumerable.Repeat("Hệ thống bảo trì từ 2 giờ đến 4 giờ sáng, mong quý khách thông cảm.", 14)))),
        Box("confirm", panels => panels.ShowConfirm("Bạn muốn rời bàn?\nVán đang chơi sẽ bị xử thua.", static () => { })),
        Box("confirm-dialog", panels => panels.showConfirmDialog(LongText, "Xác thực", static () => { })),
        Box("not-enough-gold", panels => panels.notEnoughChip("")),
        Gate("lost-password", client =>
        {
            Open(client);
            client.Host.Type("log/name", "maytrang");
            client.Host.Click("log/forgotten");
            client.Host.Advance(0.5);
        }),
        Box("processing", panels => panels.showProcessing(true)),
        Gate("disconnected", client =>
        {
            Open(client);
            client.Cut();
            client.Host.Advance(0.5);
        }),
        Gate("maintenance", client => News(client, maintenance: "1")),
        Gate("maintenance-required", client => News(client, maintenance: "2")),
        Gate("new-version", client => News(client, version: "1")),
        Gate("new-version-required", client => News(client, version: "2")),
    ];

    private static Entry Gate(string name, Action<TestClient> arrange) => new(name, arrange, Whole: true);

    private static Entry Box(string name, Action<IAppPanels> show) => Gate(name, client =>
    {
        Open(client);
        client.Host.Find("login").Active = false;
        show(client.Host.Engine.Get<IAppPanels>());
        client.Host.Advance(0.8);
    });

    private static void Open(TestClient client)
    {
        client.Host.Until(() => client.Host.Root.Find("login") is { Active: true });
        client.Host.Advance(0.6);
    }

    private static void Log(TestClient client, string name, string password)
    {
        client.Host.Type("log/name", name);
        client.Host.Type("log/password", password);
        client.Host.Click("log/enter");
    }

    private static void Register(TestClient client, string name, string password, string repeated)
    {
        Open(client);
        client.Host.Click("log/go");
        client.Host.Type("reg/name", name);
        client.Host.Type("reg/password", password);
        client.Host.Type("reg/repeated", repeated);
        client.Host.Click("reg/enter");
        client.Host.Advance(0.1);
    }

    private static void News(TestClient client, string maintenance = "0", string version = "0")
    {
        (client.Server.Options.MaintenanceMode, client.Server.Options.NewVersionMode) = (maintenance, version);
        client.Host.Advance(1.5);
    }
}
