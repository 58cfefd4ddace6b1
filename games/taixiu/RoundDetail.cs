/*
 * Builds the panel once, in the constructor, and keeps the pictures, labels and light that depend
 * on the round, so that Show only replaces their content and opens the same panel again.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The dice of a past round, in a panel of their own.</summary>
internal sealed class RoundDetail
{
    private readonly Picture[] faces = new Picture[3];
    private readonly Label number, result;
    private readonly Rays light;

    public RoundDetail() => Panel = new("detail", "", "Kết quả", Ui.Group("round", In(0, 0, 470, 330),
        new Node("inside", In(14, 14, 442, 302), new Clip(14), new Node("light", InDisc(221, 244, 84), new Rays(Palette.Gold2).Out(out light))),
        Ui.Text("session", TextPlace.Mid(235, 84).Inside, "", Texts.Secondary.Sized(21)).As(out number),
        Ui.Picture("die0", InDisc(105, 152, 50), "taixiu/die-1").As(out faces[0]),
        Ui.Picture("die1", InDisc(235, 152, 50), "taixiu/die-1").As(out faces[1]),
        Ui.Picture("die2", InDisc(365, 152, 50), "taixiu/die-1").As(out faces[2]),
        Ui.Text("result", TextPlace.Mid(235, 274).Inside, "", new TextStyle(46, Weight.ExtraBold, Palette.GoldText).Outlined(7, Palette.Red4)).As(out result)))
    {
        Width = 470,
        Height = 330,
    };

    public GamePanel Panel { get; }

    public void Show(int session, int[] dice, int winner)
    {
        number.Text = $"Phiên #{session}";
        // Needs at most three dice, because a fourth would index past the end of faces; a 5
        // selects "taixiu/die-5".
        for (int i = 0; i < dice.Length; i++)
        {
            faces[i].Name = $"taixiu/die-{dice[i]}";
        }

        // The side comes from winner and is not derived from the total: 4, 5 and 6 with Round.Tai
        // give "TÀI 15", and any other winner value gives "XỈU".
        result.Text = $"{(winner == Round.Tai ? "TÀI" : "XỈU")} {dice.Sum()}";
        light.Colour = winner == Round.Tai ? SKColor.Parse("#FF9A7A") : SKColor.Parse("#8FB0FF");
        Panel.Open();
    }
}
