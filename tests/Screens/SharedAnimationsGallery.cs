/*
 * Sets up moments of motion for filming: a window that opens, a toast that repeats, a button that
 * is let go, data that arrive late. Each action brings a TestHost to the instant before the
 * motion, and Film gives the seconds to record and, where set, the canvas area. Whatever an action
 * does after its last Advance is therefore what the film begins with.
 */
using Korval.Common;
using Korval.Engine;
using Korval.Games.Feast;
using Korval.Kit;
using Korval.Look;
using static Korval.Engine.Box;

namespace Korval.Screens;

/// <summary>Animations that many screens share. Animations that belong to one screen are in the gallery of that screen.</summary>
internal static class SharedAnimationsGallery
{
    public static readonly GalleryEntry[] Entries =
    [
        new("film-window", client => ShowDialog(client.Host).Open(), Film: new(0.35, OnCanvas(453, 180, 800, 500))),
        new("film-window-again", client =>
        {
            Popup popup = ShowDialog(client.Host);
            popup.Open();
            client.Host.Advance(0.5);
            popup.Close();
            // Only 0.1 second passes after Close, so the film starts with a popup that is reopened
            // just after it was told to close.
            client.Host.Advance(0.1);
            popup.Open();
        }, Film: new(0.35, OnCanvas(453, 180, 800, 500))),
        new("film-toast-again", client =>
        {
            Toasts.Show(client.Host.Engine, ToastKind.Success, "Đã sao chép");
            client.Host.Advance(1);
            Toasts.Show(client.Host.Engine, ToastKind.Success, "Đã sao chép");
        }, Film: new(0.35, OnCanvas(653, 110, 400, 140))),
        new("film-button", client =>
        {
            Node button = client.Host.Show(Ui.Button("ok", OnCanvas(753, 400, 200, 60), "Đồng ý"));
            client.Host.Engine.Input.Press(TestHost.GetCentre(button));
            client.Host.Advance(0.05);
            client.Host.Engine.Input.Release(TestHost.GetCentre(button));
        }, Film: new(0.2, OnCanvas(723, 370, 260, 120))),
        CreateLoadingFilm("film-table-list-loads", static host => host.Click("shelf/tlmn")),
        CreateLoadingFilm("film-table-loads", static host =>
        {
            host.Click("shelf/tlmn");
            host.Advance(1.5);
            host.Click("bet3");
            host.AdvanceUntil(() => host.Engine.TryGet<GameRegistry>()?.Table != null);
        }),
        CreateLoadingFilm("film-feast-loads", static host => host.Engine.Get<GameRegistry>().OpenWindow(FeastGame.Info.Id)),
    ];

    /// <summary>Films how a screen shows the data that arrive after it has opened.</summary>
    private static GalleryEntry CreateLoadingFilm(string name, Action<TestHost> openScreen) => new(name, client =>
    {
        NetworkConditions conditions = new();
        // The wrapper is set before LogIn so that it is in place when the connection is made. It
        // shares the conditions object, whose delay is set only after the login, so the 0.1 second
        // slows the screen's data and not the login.
        client.WrapConnection = connection => new UnreliableConnection(connection, client.Server.Clock, conditions);
        client.LogIn();
        client.Host.Advance(1.5);
        conditions.GetReceiveDelaySeconds = static () => 0.1;
        openScreen(client.Host);
    }, UsesFullClient: true, Film: new(0.75));

    /// <summary>
    /// Returns the popup unopened, so the caller chooses the moment at which the opening starts.
    /// </summary>
    private static Popup ShowDialog(TestHost host)
    {
        host.Show(Ui.Picture("river", FillParent, "places/river-night"));
        return host.Show(Ui.Dialog("box", Ui.Window("window", OnCanvas(618, 330, 470, 236), "Thông báo", null,
            Ui.Paragraph("text", InParent(34, 47, 402, 64), "Nạp thành công 500,000 Gold.", TextStyles.Body, Align.Centre),
            Ui.Button("ok", InParent(135, 136, 200, 60), "Đồng ý")), hasCloseButton: true)).Get<Popup>();
    }
}
