using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>
/// The loading screen of a game that fills the whole screen, with a tip. It closes by itself or when the player clicks. If the
/// player has not seen the beginner's guide yet, the guide opens next.
/// </summary>
internal sealed class EnterGameControl : Component
{
    private const double FadeSeconds = 0.25;
    private static readonly SKColor hiddenBackdropColour = Palette.Ink.WithAlpha(0), shownBackdropColour = Palette.Ink.WithAlpha(90);
    private static readonly Vector2 badgeStartPosition = new(-207, 250), badgeEndPosition = new(0, 250);
    private static readonly string[] tips =
    [
        "Người chơi quay được Nổ Hũ sẽ thông báo tới toàn server.",
        "Người chơi thắng lớn sẽ hiển thị trong phần vinh danh.",
        "Minigame có thể chơi cùng lúc với các game chính.",
        "Người chơi có thể xem lịch sử chơi của mình trong phần thông tin cá nhân.",
    ];

    private ColourFill backdrop = null!;
    private Node badge = null!, tip = null!;

    public static Node MakeNode()
    {
        EnterGameControl control = new();
        Surface tipBackground = new(SKColor.Parse("#F00A0E2E"), 32) { Line = Palette.GoldLeaf, LineWidth = 1.8f, Shadow = (5, 5, 0.42f) };
        return new Node("enter game", FillParent, new InputBlocker { Clicked = control.FinishEntry }, control,
            Ui.Picture("picture", FillParent, "places/loading"),
            new Node("backdrop", FillParent, new ColourFill(hiddenBackdropColour).AssignTo(out control.backdrop)),
            Ui.Group("tip", OnCanvas(353, 800, 1000, 64),
                new DrawingView(tipBackground),
                Ui.Text("text", Centre(500, 41, 940).InParent, "", TextStyles.Body))
                .Hidden().AssignTo(out control.tip),
            new Node("badge", InParent(0, 0, 140, 140), new DrawingView())
            {
                AnchorMin = new(0.5f),
                AnchorMax = new(0.5f),
                Position = badgeStartPosition,
            }.Hidden().AssignTo(out control.badge)).Hidden();
    }

    protected override void OnEnable()
    {
        badge.Get<DrawingView>().Drawing = new GamePicture(Host.Get<GameRegistry>().Games.First(game => game.Scene == Host.Scenes.CurrentName));
        string tipText = tips[Host.Random.Next(tips.Length)];
        Node.Animate(
            "backdrop", hiddenBackdropColour.Alpha, shownBackdropColour.Alpha, 0.5,
            alpha => backdrop.Colour = shownBackdropColour.WithAlpha((byte)alpha))
            .Then(() => ShowTip(tipText));
    }

    private void ShowTip(string tipText)
    {
        tip.SetText("<color=red>Chú ý: </color>" + tipText);
        tip.Active = true;
        badge.Active = true;
        tip.Transparency = 1;
        badge.Transparency = 1;
        tip.AnimateTransparency(0, FadeSeconds);
        badge.AnimateTransparency(0, FadeSeconds);
        badge.ScaleTo(1.5f, 2);
        badge.MoveTo(badgeEndPosition, 2).Then(FinishEntry);
        Node.AnimateTransparency(1, FadeSeconds).With(delay: 2 - FadeSeconds);
    }

    // Also called when the player leaves the game early. Stops the animations, so that they do not continue over the next screen.
    protected override void OnDisable()
    {
        Node.StopTweens();
        badge.StopTweens();
        badge.Active = tip.Active = false;
        Node.Transparency = 0;
        badge.Position = badgeStartPosition;
        badge.Scale = Vector2.One;
        backdrop.Colour = hiddenBackdropColour;
    }

    private void FinishEntry()
    {
        Node.Active = false;
        OpenGuideIfNeeded();
    }

    public void OpenGuideIfNeeded()
    {
        ScreenOpener screenOpener = Host.Get<ScreenOpener>();
        if (Host.Scenes.CurrentName != SceneNames.Lobby && Host.Preferences.GetNumber("needGuide") == 0 && screenOpener.Has(Door.FirstGuide))
        {
            screenOpener.Open(Door.FirstGuide);
        }
    }
}

/// <summary>Shows the loading screen when the player enters a full-screen game for the first time since the client started.</summary>
internal sealed class LoadingScreenOpener(Node loadingScreen) : Component
{
    private readonly HashSet<string> enteredScenes = [];
    private string previousScene = "";

    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnSceneLoaded);

    private void OnSceneLoaded(string scene)
    {
        // If the current scene is loaded again, the game only restarts, and the player does not need the tip.
        bool entersFullScreenGame = scene != previousScene
            && Host.Get<GameRegistry>().Games.Any(game => game.HasDownloadableData && game.Scene == scene);
        previousScene = scene;
        loadingScreen.Active = entersFullScreenGame && enteredScenes.Add(scene);
        if (entersFullScreenGame && !loadingScreen.Active)
        {
            loadingScreen.Get<EnterGameControl>().OpenGuideIfNeeded();
        }
    }
}
