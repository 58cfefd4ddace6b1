using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Lobby;

/// <summary>
/// The way into a large game: the loading picture with a tip, until the game stands. A press is enough to go on. Who has
/// not been through the first guide is then led there.
/// </summary>
internal sealed class EnterGameControl : Component
{
    private const double Fades = 0.25;
    private static readonly SKColor restingColour = Palette.Ink.WithAlpha(0), shownColour = Palette.Ink.WithAlpha(90);
    private static readonly Vector2 badgeStart = new(-207, 250), badgeEnd = new(0, 250);
    private static readonly string[] tips =
    [
        "Người chơi quay được Nổ Hũ sẽ thông báo tới toàn server.",
        "Người chơi thắng lớn sẽ hiển thị trong phần vinh danh.",
        "Minigame có thể chơi cùng lúc với các game chính.",
        "Người chơi có thể xem lịch sử chơi của mình trong phần thông tin cá nhân.",
    ];

    private Shade backdrop = null!;
    private Node badge = null!, tip = null!;

    public static Node Make()
    {
        EnterGameControl control = new();
        return new Node("enter game", All, new Cover { Clicked = control.FinishEntry }, control,
            Ui.Picture("picture", All, "places/loading"),
            new Node("backdrop", All, new Shade(restingColour).Out(out control.backdrop)),
            Ui.Group("tip", On(353, 800, 1000, 64),
                new Skin(new Surface(SKColor.Parse("#F00A0E2E"), 32) { Line = Palette.Leaf, LineWidth = 1.8f, Shadow = (5, 5, 0.42f) }),
                Ui.Text("text", Mid(500, 41, 940).Inside, "", Texts.Body)).Hidden().As(out control.tip),
            new Node("badge", In(0, 0, 140, 140), new Skin()) { AnchorMin = new(0.5f), AnchorMax = new(0.5f), Position = badgeStart }.Hidden().As(out control.badge)).Hidden();
    }

    protected override void OnEnable()
    {
        badge.Get<Skin>().Drawing = new GamePicture(Host.Get<GameRegistry>().Games.First(game => game.Scene == Host.Scenes.Name));
        string chosen = tips[Host.Random.Next(tips.Length)];
        Node.Animate("backdrop", restingColour.Alpha, shownColour.Alpha, 0.5, alpha => backdrop.Colour = shownColour.WithAlpha((byte)alpha)).Then(() => ShowTip(chosen));
    }

    private void ShowTip(string chosen)
    {
        tip.SetText("<color=red>Chú ý: </color>" + chosen);
        (tip.Active, badge.Active, tip.Veil, badge.Veil) = (true, true, 1, 1);
        tip.VeilTo(0, Fades);
        badge.VeilTo(0, Fades);
        badge.ScaleTo(1.5f, 2);
        badge.MoveTo(badgeEnd, 2).Then(FinishEntry);
        Node.VeilTo(1, Fades).With(delay: 2 - Fades);
    }

    // Also when the player leaves the game at once: nothing of it goes on over the next screen.
    protected override void OnDisable()
    {
        Node.StopTweens();
        badge.StopTweens();
        badge.Active = tip.Active = false;
        Node.Veil = 0;
        (badge.Position, badge.Scale, backdrop.Colour) = (badgeStart, Vector2.One, restingColour);
    }

    private void FinishEntry()
    {
        Node.Active = false;
        LeadToGuide();
    }

    public void LeadToGuide()
    {
        Doors doors = Host.Get<Doors>();
        if (Host.Scenes.Name != SceneNames.Lobby && Host.Preferences.Number("needGuide") == 0 && doors.Has(Door.FirstGuide))
        {
            doors.Open(Door.FirstGuide);
        }
    }
}

/// <summary>Shows the tip when one of the large games is entered for the first time since the start. Later the way in is short.</summary>
internal sealed class GameTips(Node tip) : Component
{
    private readonly HashSet<string> entered = [];
    private string before = "";

    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnLoaded);

    private void OnLoaded(string scene)
    {
        bool enters = scene != before && Host.Get<GameRegistry>().Games.Any(game => game.HasData && game.Scene == scene); // else it begins anew
        before = scene;
        tip.Active = enters && entered.Add(scene);
        if (enters && !tip.Active)
        {
            tip.Get<EnterGameControl>().LeadToGuide();
        }
    }
}
