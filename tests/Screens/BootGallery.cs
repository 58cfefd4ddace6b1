/*
 * Lists the pictures of the start screen, its login and registration forms, the message boxes and
 * the notices of the server. Most entries first call OpenLogin, which lets the client run until
 * the login form is there, and then act on the form or on IAppPanels. Entries that show loading or
 * a server notice skip it, because they show what comes before or in place of the form. Server
 * handlers and options are set before the client sends the request they concern.
 */
using Korval.Boot.Start;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

/// <summary>The start screen with login and registration, and the message boxes that every screen can show.</summary>
internal static class BootGallery
{
    private const string LongText = """
        - Xác thực số điện thoại để bảo mật tài khoản và kích hoạt VIP
        - Tặng ngay 2000 Chip sau khi xác thực thành công
        - Nhận miễn phí VQMM hàng ngày
        (*)Phí: 1000 vnđ
        """;

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("gate-loading", client =>
        {
            // The request is taken but not answered, so the client cannot get past loading. It has
            // to be set before any time passes.
            client.Server.On("APP.MAINTAIN", static (_, _) => { });
            client.Host.Advance(1);
        }),
        new("between-screens", client =>
        {
            client.Host.Show(ScreenTransition.MakeLoadingPicture()).Get<LoadingBar>("loading").Show("Đang tải", -1);
            client.Host.Advance(0.7);
        }),
        CreateEntry("gate-login", client =>
        {
            OpenLogin(client);
            client.Host.EnterText("log/name", "maytrang");
            // The text is put straight into the field and the enter button is not clicked, so the
            // form stays filled in but unsent.
            client.Host.Find("log/password").Get<TextField>().Text = "matkhau1";
        }),
        CreateEntry("gate-login-empty", client =>
        {
            OpenLogin(client);
            client.Host.Click("log/enter");
        }),
        CreateEntry("gate-login-waiting", client =>
        {
            OpenLogin(client);
            // The missing reply keeps the login waiting. The handler must be set before LogIn
            // clicks the button, or the practice server answers as usual.
            client.Server.On("LOGIN_EX", static (_, _) => { });
            LogIn(client, "maytrang", "matkhau1");
            client.Host.Advance(0.5);
        }),
        CreateEntry("gate-login-wrong", client =>
        {
            OpenLogin(client);
            // The name is the one used elsewhere, and the password alone differs from "matkhau1",
            // so the picture shows the answer to a wrong password.
            LogIn(client, "maytrang", "saimatkhau");
            client.Host.Advance(0.5);
        }),
        CreateEntry("gate-register", client => Register(client, "maytr", "matkhau1", "")),
        CreateEntry("gate-register-accent", client => Register(client, "maytrang", "mật khẩu", "mật khẩu")),
        CreateEntry("gate-register-differs", client => Register(client, "maytrang", "matkhau1", "matkhau2")),
        CreateMessageBoxEntry("message", panels => panels.showError("Nạp thành công 500,000 Gold.\nChúc bạn chơi vui!")),
        CreateMessageBoxEntry("message-long", panels => panels.showError(string.Join(' ', Enumerable.Repeat("Hệ thống bảo trì từ 2 giờ đến 4 giờ sáng, mong quý khách thông cảm.", 14)))),
        CreateMessageBoxEntry("confirm", panels => panels.ShowConfirm("Bạn muốn rời bàn?\nVán đang chơi sẽ bị xử thua.", static () => { })),
        CreateMessageBoxEntry("confirm-dialog", panels => panels.showConfirmDialog(LongText, "Xác thực", static () => { })),
        CreateMessageBoxEntry("not-enough-gold", panels => panels.notEnoughChip("")),
        CreateEntry("lost-password", client =>
        {
            OpenLogin(client);
            client.Host.EnterText("log/name", "maytrang");
            client.Host.Click("log/forgotten");
            client.Host.Advance(0.5);
        }),
        CreateMessageBoxEntry("processing", panels => panels.showProcessing(true)),
        CreateEntry("disconnected", client =>
        {
            OpenLogin(client);
            client.BreakConnection();
            client.Host.Advance(0.5);
        }),
        CreateEntry("maintenance", client => ShowServerNotice(client, maintenanceMode: NoticeMode.Closable)),
        CreateEntry("maintenance-required", client => ShowServerNotice(client, maintenanceMode: NoticeMode.Blocking)),
        CreateEntry("new-version", client => ShowServerNotice(client, newVersionMode: NoticeMode.Closable)),
        CreateEntry("new-version-required", client => ShowServerNotice(client, newVersionMode: NoticeMode.Blocking)),
    ];

    private static GalleryEntry CreateEntry(string name, Action<TestClient> prepare) => new(name, prepare, UsesFullClient: true);

    /// <summary>
    /// The login form is awaited first, so that the start is over and cannot cover the box. It is
    /// then hidden to leave the box alone on the screen, and 0.8 seconds let the box finish
    /// opening.
    /// </summary>
    private static GalleryEntry CreateMessageBoxEntry(string name, Action<IAppPanels> show) => CreateEntry(name, client =>
    {
        OpenLogin(client);
        client.Host.Find("login").Active = false;
        show(client.Host.Engine.Get<IAppPanels>());
        client.Host.Advance(0.8);
    });

    private static void OpenLogin(TestClient client)
    {
        // The pattern is false both for a missing node and for a hidden one, so the wait covers
        // the loading as well. The time after it lets the form come to rest before it is used.
        client.Host.AdvanceUntil(() => client.Host.Root.Find("login") is { Active: true });
        client.Host.Advance(0.6);
    }

    /// <summary>
    /// Clicks and returns without waiting. The caller decides how much time passes, and with it
    /// whether the request or its answer is seen.
    /// </summary>
    private static void LogIn(TestClient client, string name, string password)
    {
        client.Host.EnterText("log/name", name);
        client.Host.EnterText("log/password", password);
        client.Host.Click("log/enter");
    }

    /// <summary>
    /// Switches from login to registration and sends the form. The entries differ in one respect
    /// each: "maytr" is a short name with nothing repeated, "mật khẩu" has accents but is repeated
    /// correctly, and "matkhau1" against "matkhau2" differs in the last character.
    /// </summary>
    private static void Register(TestClient client, string name, string password, string repeatedPassword)
    {
        OpenLogin(client);
        client.Host.Click("log/go");
        client.Host.EnterText("reg/name", name);
        client.Host.EnterText("reg/password", password);
        client.Host.EnterText("reg/repeated", repeatedPassword);
        client.Host.Click("reg/enter");
        client.Host.Advance(0.1);
    }

    /// <summary>
    /// Both modes are written on every call, and the one left out becomes None, so a picture shows
    /// one notice. They are set before time advances, because the client learns of them during its
    /// start.
    /// </summary>
    private static void ShowServerNotice(TestClient client, NoticeMode maintenanceMode = NoticeMode.None, NoticeMode newVersionMode = NoticeMode.None)
    {
        (client.Server.Options.MaintenanceMode, client.Server.Options.NewVersionMode) = (maintenanceMode, newVersionMode);
        client.Host.Advance(1.5);
    }
}
