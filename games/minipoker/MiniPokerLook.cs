using Korval.CardTable;
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.MiniPoker;

internal static class MiniPokerLook
{
    private const float Width = 820, Height = 560;

    private static readonly ReelPlan reels = new()
    {
        Reels = [.. Enumerable.Range(0, 5).Select(static reel => new Reel(In(46 + 147 * reel, 122, 140, 236), Size: 128))],
        Symbols = Cards.Count,
        Face = static card => CardDeck.Playing.Face(card),
        Tall = 1.4f,
        Radius = 14,
        Rests = [1.1, 1.28, 1.46, 1.64, 1.82],
        Tempts = Hand.IsPromising,
        Winner = static card => CardDeck.Playing.Face(card, lit: true),
        Grows = 1,
        Others = 0.6f,
    };

    public static Node Make()
    {
        MiniPockerrControl game = new();
        return GameWindow.Make(game, new()
        {
            Title = "Mini Poker",
            Box = On(443, 200, Width, Height),
            Picture = "poker/window",
            Panels = [Guide(), GameLists.History(MiniGameKeys.MiniPoker)],
            Parts =
            [
                PotLabel.Make(In(230, 44, 360, 50), MiniGameKeys.MiniPoker, 30, out game.pot),
                ReelSet.Make(All, reels, out game.reels),
                Ui.Well("result", In(170, 388, 480, 46), 99, 0.62f,
                    new Node("content", All, new Row { Gap = 12, Align = 0.5f },
                        new Node("text", In(0, 0, 0, 0), new Label("", new(22, Weight.Bold, SKColors.White)) { Fit = true, Maximum = 440, Tags = false }).As(out game.message),
                        new Node("gold", In(0, 0, 0, 0), new Label("", new(28, Weight.ExtraBold, Palette.GoldText)) { Fit = true }, new CountUp { Format = static gold => $"+{gold:N0}" }).As(out game.won))),
                BetTabs.Make(In(34, 462, 230, 52), 3, game.changeBet, out game.bets),
                Ui.Text("label", TextPlace.Mid(322, 469).Inside, "Nhanh", new(17, Weight.SemiBold, SKColor.Parse("#C9EFE2"))),
                Ui.Switch("quick", In(280, 478, 84, 40)).As(out game.quick),
                Ui.Button("automatic", In(380, 457, 176, 62), "Tự quay", ButtonColour.Blue, game.ChangeAutoSpin, "auto").As(out game.automatic),
                Ui.Button("spin", In(572, 457, 214, 62), "QUAY", clicked: game.Spin).As(out game.spin),
                WinBanner.Make(Width, Height, out game.banner, middle: 240),
            ],
        }).With(game.turns);
    }

    private static GamePanel Guide() => GameLists.Guide(
        "# Cách chơi",
        "Chọn mức cược rồi ấn QUAY: năm cột dừng lại ở năm lá bài. Bài càng đẹp, thưởng càng lớn.",
        "# Thưởng, tính theo mức cược",
        "Thùng phá sảnh từ 10 đến A: nổ hũ",
        "Thùng phá sảnh × 500",
        "Tứ quý × 100",
        "Cù lũ × 30",
        "Thùng × 20",
        "Sảnh × 12",
        "Sám cô × 6",
        "Hai đôi × 4",
        "Đôi J, Q, K hoặc A × 2",
        "# Nhanh và Tự quay",
        "Bật \"Nhanh\" để các cột dừng ngay. \"Tự quay\" quay liên tục cho đến khi bạn tắt hoặc nổ hũ.");
}
