/*
 * Shows a line of moving notices that begins with greetings and switches to the server's texts
 * once there are some. Load sends two requests; each reply is read into ServerNotices, after which
 * Show hands the whole collection to LoopText and to the noticesChanged callback. The
 * ServerNotices object comes from outside, so notices it already holds appear on start without a
 * request.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Lobby;

/// <summary>The bar with notices below the top bar. Guests see greetings; players see headlines and the latest big wins.</summary>
internal sealed class LobbyNotices(
    ServerNotices serverNotices, LoopText loopText, Action<IReadOnlyList<string>> noticesChanged) : Component
{
    private static readonly string[] greetings =
    [
        "Chào mừng bạn đến với <b><color=#FFC63D>Korval</color></b>!",
        "Người chơi quay được <b><color=#FFC63D>Nổ Hũ</color></b> sẽ thông báo tới toàn server.",
        "<b><color=#FFC63D>Minigame</color></b> có thể chơi cùng lúc với các game chính.",
        "Người chơi <b><color=#FFC63D>thắng lớn</color></b> sẽ hiển thị trong phần vinh danh.",
    ];

    /// <param name="noticesChanged">Called with the notices that players see.</param>
    public static Node MakeNode(ServerNotices serverNotices, Action<IReadOnlyList<string>> noticesChanged, out LobbyNotices notices)
    {
        // The same LoopText goes to the component, which feeds it, and to the node "line" below,
        // where it moves the items.
        notices = new(serverNotices, new LoopText().AssignTo(out LoopText loopText), noticesChanged);
        return Ui.Surface("notices", OnCanvas(0, 88, 1706, 40), new NoticeBarBackground(),
            Ui.Icon("speaker", AroundPointOnCanvas(34, 108, 12), Palette.Gold2),
            new Node("window", OnCanvas(66, 88, 1624, 40), new ClipMask(),
                new Node("line", FillParent, loopText).With([.. greetings.Select(NoticeItem.MakeNode)])),
            notices);
    }

    protected override void OnStart() => Show();

    public void Load()
    {
        // The two replies may come in either order, since each handler reads only its own reply
        // and then shows all that is there.
        this.SendInBackground(new OutgoingRequest("HONOUR"), reply =>
        {
            serverNotices.ReadBigWins(reply);
            Node.FadeInContent(Show);
        });
        this.SendInBackground(new OutgoingRequest("UTIL.GET_HEADLINES"), reply =>
        {
            serverNotices.ReadHeadlines(reply);
            Node.FadeInContent(Show);
        });
    }

    private void Show()
    {
        // With no notices, the greetings stay and the callback is not called.
        if (serverNotices.All is { Count: > 0 } notices)
        {
            loopText.OnLoginSuccess(notices);
            noticesChanged(notices);
        }
    }

    private sealed record NoticeBarBackground : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            canvas.FillRoundRect(new(0, 0, width, height), 0, SKColor.Parse("#050927"), 0.78f);
            canvas.FillRoundRect(new(0, height - 1.5f, width, height), 0, Palette.GoldLeaf, 0.45f);
        }
    }
}
