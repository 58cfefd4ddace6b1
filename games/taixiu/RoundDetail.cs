using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The dice of a past round, in a panel of their own.</summary>
internal sealed class RoundDetail
{
    private readonly Node content = Ui.Group("round", In(0, 0, 470, 330),
        Ui.Text("session", TextPlace.Mid(235, 84).Inside, "", Texts.Secondary.Sized(21)),
        Ui.Picture("die0", InDisc(105, 152, 50), "taixiu/die-1"),
        Ui.Picture("die1", InDisc(235, 152, 50), "taixiu/die-1"),
        Ui.Picture("die2", InDisc(365, 152, 50), "taixiu/die-1"),
        new Node("inside", In(14, 14, 442, 302), new Clip(14), new Node("light", InDisc(221, 244, 100), new Rays(Palette.Gold2))),
        Ui.Text("result", TextPlace.Mid(235, 274).Inside, "", new TextStyle(46, Weight.ExtraBold, Palette.GoldText).Outlined(7, Palette.Red4)));

    public RoundDetail() => Panel = new("detail", "", "Kết quả", content) { Width = 470, Height = 330 };

    public GamePanel Panel { get; }

    public void Show(int session, int[] dice, int winner)
    {
        content.Get<Label>("session").Text = $"Phiên #{session}";
        for (int i = 0; i < dice.Length; i++)
        {
            content.Get<Picture>("die" + i).Name = $"taixiu/die-{dice[i]}";
        }

        content.Get<Label>("result").Text = $"{(winner == Round.Tai ? "TÀI" : "XỈU")} {dice.Sum()}";
        content.Get<Rays>("light").Colour = winner == Round.Tai ? SKColor.Parse("#FF9A7A") : SKColor.Parse("#8FB0FF");
        Panel.Open();
    }
}
