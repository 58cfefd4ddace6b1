using Korval.AccountUi;
using Korval.Boot;
using Korval.Boot.Chat;
using Korval.Boot.Overlays;
using Korval.CardTable.List;
using Korval.Lobby;
using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games;

/// <summary>Puts the client together: its services, its screens and the games that are there.</summary>
public sealed class KorvalClient(Host host, ServerSettings settings) : IAppReset
{
    private bool isConfirmingClose;
    private double lastCloseRequestTime; // when he has last tried to close the window

    /// <summary>The small games open from a panel beside their button, in place of the wheel.</summary>
    public bool CompactLauncher { get; init; }

    /// <summary>Tiến Lên is played at its second board: cards lie as they were thrown, and a button sorts the hand.</summary>
    public bool SecondTienLenBoard { get; init; }

    /// <summary>Ngọc rồng shows its symbols behind a painted blind, and no reel turns.</summary>
    public bool PearlsBehindBlind { get; init; }

    /// <summary>Pictures of fruits that the server calls by names of its own.</summary>
    public IReadOnlyDictionary<string, string>? FruitPictures { get; init; }

    /// <summary>While the window opens.</summary>
    public void PrepareStartScreen() => BootScreens.Prepare(host);

    /// <summary>Everything anew, from the first screen on.</summary>
    public void Start()
    {
        isConfirmingClose = false;
        host.Add<IAppReset>(this);
        host.Add(new Layers(host));
        host.Add(new SessionData { LastDisconnectedTable = host.TryGet<SessionData>()?.LastDisconnectedTable });
        host.Add(new AppUtil(host, settings)).InitRequestSender();
        host.Add(new GameRegistry(host));
        host.Add(new ScreenOpener(host));
        host.Add(new BonusGameRegistry());

        // One line for each part of the portal and each game; the small games lie round their wheel in this order.
        BootScreens.Add(host);
        PlayerEvents.Add(host);
        ChatScreens.Add(host);
        LobbyScreens.Add(host);
        OverlayScreens.Add(host);
        AccountScreens.Add(host);
        MiniGameScreens.Add(host, CompactLauncher);
        TableListScreens.Add(host);
        TienLen.TienLenGame.Add(host, SecondTienLenBoard);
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
        Fruits.FruitsGame.Add(host, FruitPictures);
        War.WarGame.Add(host);
        AutoChess.AutoChessGame.Add(host);
        Journey.JourneyGame.Add(host);
        Pearls.PearlsGame.Add(host, PearlsBehindBlind);
        Heroes.HeroesGame.Add(host);
        SlotMachine.SlotMachineGame.Add(host);
        RedBlack.RedBlackGame.Add(host);
        GoldRush.GoldRushGame.Add(host);

        host.Scenes.Load(BootScreens.StartSceneName);
    }

    /// <summary>
    /// The player closes the window. During a match he is asked first; whoever closes it once more over the question means it,
    /// but for a double click and keys that are held down.
    /// </summary>
    public void ConfirmClose(Action close)
    {
        const double Reads = 1;
        bool hasRead = host.Now >= lastCloseRequestTime + Reads;
        lastCloseRequestTime = host.Now;
        if (host.TryGet<GameRegistry>()?.Table is not { IsInMatch: true } || !host.Get<RequestSender>().Socket.IsConnected || (isConfirmingClose && hasRead))
        {
            close();
        }
        else if (!isConfirmingClose)
        {
            isConfirmingClose = true;
            host.Get<IAppPanels>().showConfirmDialog(
                "Bạn muốn rời bàn?\nHệ thống sẽ chơi nốt ván này thay bạn, thắng thua vẫn tính vào Gold của bạn.", "Rời bàn", close, onDecline: () => isConfirmingClose = false, back: "Ở lại");
        }
    }

    /// <summary>Takes effect with the next frame: whoever asks for it is on a screen that ends.</summary>
    public void ResetApp() => host.Post(() =>
    {
        host.Get<RequestSender>().Socket.Close(); // whoever waits for an answer learns that none will come
        host.Sounds.StopAllIn(host.Root, 0.3);
        host.Root.DestroyChildren();
        host.Sounds.PlayMusic(""); // the tune belonged to the screen that has ended
        Start();
    });
}
