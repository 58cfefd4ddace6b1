using Korval.AccountUi;
using Korval.Boot;
using Korval.Boot.Chat;
using Korval.Boot.Overlays;
using Korval.CardTable.List;
using Korval.Lobby;
using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games;

/// <summary>Starts the client: its services, its screens and all games.</summary>
public sealed class KorvalClient(Host host, ServerSettings settings) : IAppReset
{
    private bool isConfirmingClose;
    private double lastCloseRequestTime;

    /// <summary>Whether the mini games are opened from a panel next to their floating button, instead of a wheel around it.</summary>
    public bool UsesCompactLauncher { get; init; }

    /// <summary>
    /// Whether Tiến Lên uses its second table layout: played cards lie where they were thrown, and a button sorts the
    /// player's hand.
    /// </summary>
    public bool UsesSecondTienLenBoard { get; init; }

    /// <summary>Whether Ngọc rồng hides its symbols behind a painted blind instead of spinning its reels.</summary>
    public bool UsesPearlsWindowBlindLayout { get; init; }

    /// <summary>
    /// The names of fruit pictures, by the fruit names that the server sends. Needed only for names that the client does not know.
    /// </summary>
    public IReadOnlyDictionary<string, string>? FruitPictureNames { get; init; }

    /// <summary>Loads what the first screen needs. Called while the window opens.</summary>
    public void PrepareStartScreen() => BootScreens.PrepareStartScreen(host);

    /// <summary>Creates all services and games and opens the first screen. Also called for each restart of the client.</summary>
    public void Start()
    {
        isConfirmingClose = false;
        host.Add<IAppReset>(this);
        host.Add(new Layers(host));
        SessionData session = host.Add(new SessionData { LastDisconnectedTable = host.TryGet<SessionData>()?.LastDisconnectedTable });
        host.Add(new AppUtil(host, settings)).InitRequestSender();
        GameRegistry games = host.Add(new GameRegistry(host));
        host.Log.GetContext = () => DescribePlayer(session, games);
        host.Add(new ScreenOpener(host));
        host.Add(new BonusGameRegistry());

        // Each line adds a part of the portal or a game. The wheel of mini games lists its games in this order.
        BootScreens.Add(host);
        PlayerEventHandler.AddComponents(host);
        ChatScreens.Add(host);
        LobbyScreens.Add(host);
        OverlayScreens.Add(host);
        AccountScreens.Add(host);
        MiniGameScreens.Add(host, UsesCompactLauncher);
        TableListScreens.Add(host);
        TienLen.TienLenGame.Add(host, UsesSecondTienLenBoard);
        Phom.PhomGame.Add(host);
        MauBinh.MauBinhGame.Add(host);
        XiTo.XiToGame.Add(host);
        Poker.PokerGame.Add(host);
        XiDach.XiDachGame.Add(host);
        Chan.ChanGame.Add(host);
        XocDia.XocDiaGame.Add(host);
        TaiXiu.TaiXiuGame.Add(host);
        Feast.FeastGame.Add(host);
        MiniPoker.MiniPokerGame.Add(host);
        CaoThap.CaoThapGame.Add(host);
        Wheel.WheelGame.Add(host);
        Eggs.EggGame.Add(host);
        Fruits.FruitsGame.Add(host, FruitPictureNames);
        War.WarGame.Add(host);
        AutoChess.AutoChessGame.Add(host);
        Journey.JourneyGame.Add(host);
        Pearls.PearlsGame.Add(host, UsesPearlsWindowBlindLayout);
        Heroes.HeroesGame.Add(host);
        SlotMachine.SlotMachineGame.Add(host);
        RedBlack.RedBlackGame.Add(host);
        GoldRush.GoldRushGame.Add(host);

        host.Scenes.Load(BootScreens.StartSceneName);
    }

    /// <summary>Returns the player's name, screen and balance for the log; an empty text before the login.</summary>
    private string DescribePlayer(SessionData session, GameRegistry games)
    {
        if (session.nickname.Length == 0)
        {
            return "";
        }

        string scene = host.Scenes.CurrentName;
        string screen = games.Games.FirstOrDefault(game => game.Scene == scene)?.Name ?? scene;
        return $"{session.nickname}, {screen}, {session.chipBalance:N0} Gold";
    }

    /// <summary>
    /// Called when the player closes the window. During a match, a message box asks for confirmation. Closing the window
    /// again while the box is open also confirms, unless the two attempts are less than a second apart: a double click or a
    /// key held down must not confirm by accident.
    /// </summary>
    public void ConfirmClose(Action close)
    {
        const double MinReadingSeconds = 1;
        bool hasReadQuestion = host.Now >= lastCloseRequestTime + MinReadingSeconds;
        lastCloseRequestTime = host.Now;
        if (host.TryGet<GameRegistry>()?.Table is not { IsInMatch: true }
            || !host.Get<RequestSender>().Socket.IsConnected
            || (isConfirmingClose && hasReadQuestion))
        {
            close();
        }
        else if (!isConfirmingClose)
        {
            isConfirmingClose = true;
            host.Get<IAppPanels>().showConfirmDialog(
                "Bạn muốn rời bàn?\nHệ thống sẽ chơi nốt ván này thay bạn, thắng thua vẫn tính vào Gold của bạn.",
                "Rời bàn",
                close,
                onDecline: () => isConfirmingClose = false,
                declineText: "Ở lại");
        }
    }

    /// <summary>Restarts the client in the next frame, because the caller is on a screen that the restart destroys.</summary>
    public void ResetApp() => host.Post(() =>
    {
        host.Get<RequestSender>().Socket.Close(); // pending requests fail now, so nothing waits for their replies
        host.Sounds.StopAllIn(host.Root, 0.3);
        host.Root.DestroyChildren();
        host.Sounds.PlayMusic(""); // the music belonged to the destroyed screen
        Start();
    });
}
