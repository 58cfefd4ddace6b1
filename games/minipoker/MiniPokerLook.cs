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
            Panels = [Guide(), GameLists.History(MiniPokerGame.Info.Key)],
            Parts =
            [
                PotLabel.Make(In(230, 44, 360, 50), MiniPokerGame.Info.Key, 30, out game.pot),
                ReelSet.Make(All, reels, out game.reels),
                ResultLine.Make(In(170, 388, 480, 46), out game.result),
                BetTabs.Make(In(34, 462, 230, 52), 4, game.ChangeBet, out game.bets),
                Ui.Text("label", TextPlace.Mid(322, 469).Inside, "Nhanh", new(17, Weight.SemiBold, SKColor.Parse("#C9EFE2"))),
                Ui.Switch("quick", In(280, 478, 84, 40)).As(out game.quick),
                Ui.Button("automatic", In(380, 457, 176, 62), "Tự quay", ButtonColour.Blue, game.SetAutomatic, "auto").As(out game.automatic),
                Ui.Button("spin", In(572, 457, 214, 62), "QUAY", clicked: game.turns.Start).As(out game.spin),
                WinBanner.Make(Width, Height, out game.banner, middle: 240, reaches: 446),
            ],
        }).With(game.turns);
    }

    // The five cards of an example by their codes: the ace of spades is 0, the king of hearts 51.
    private static GamePanel Guide() => GameLists.Guide(
        GameLists.GuideLine("# Cách chơi"),
        GameLists.GuideLine("Chọn mức cược rồi bấm QUAY: năm cột dừng lại ở năm lá bài. Bài càng đẹp, thưởng càng lớn."),
        Worth("Thùng phá sảnh từ 10 đến A", "Nổ hũ", 48, 49, 50, 51, 39),
        Worth("Thùng phá sảnh", "× 500", 4, 5, 6, 7, 8),
        Worth("Tứ quý", "× 100", 6, 19, 32, 45, 11),
        Worth("Cù lũ", "× 30", 12, 25, 51, 30, 43),
        Worth("Thùng", "× 20", 27, 30, 32, 34, 38),
        Worth("Sảnh", "× 12", 3, 17, 44, 32, 7),
        Worth("Sám cô", "× 6", 10, 36, 49, 16, 47),
        Worth("Hai đôi", "× 4", 8, 34, 42, 16, 50),
        Worth("Đôi J, Q, K hoặc A", "× 2", 11, 50, 3, 19, 34),
        GameLists.GuideLine("Thưởng tính theo mức cược. Bật \"Nhanh\" để các cột dừng ngay; \"Tự quay\" quay liên tục cho đến khi bạn tắt hoặc nổ hũ."));

    private static Node Worth(string name, string times, params int[] cards)
    {
        int[] winning = Hand.Winning(cards);
        return Ui.Surface("worth", In(0, 0, 690, 62), new Surface("#10FFFFFF", 12),
            Ui.Group("cards", In(10, 5, 210, 52), [.. cards.Select((card, i) =>
                new Node("card", In(41 * i, 0, 37, 52), new Skin(CardDeck.Playing.Face(card))).Faded(winning.Contains(i) ? 1 : 0.4f))]),
            Ui.Text("name", TextPlace.Left(236, 39).Inside, name, Texts.Name),
            Ui.Text("times", TextPlace.Right(672, 39).Inside, times, Texts.Money));
    }
}
