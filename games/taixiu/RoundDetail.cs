using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The dice of a past round.</summary>
internal sealed class RoundDetail : Component
{
    private const double OneBeat = 0.4;
    private Popup popup = null!;

    public static Node Make()
    {
        RoundDetail detail = new();
        Node panel = Ui.Window("panel", In(315, 140, 470, 330), "Kết quả", () => detail.popup.Close(),
            Ui.Text("session", TextPlace.Mid(235, 84).Inside, "", Texts.Secondary.Sized(21)),
            Ui.Picture("die0", InDisc(105, 152, 50), "taixiu/die-1"),
            Ui.Picture("die1", InDisc(235, 152, 50), "taixiu/die-1"),
            Ui.Picture("die2", InDisc(365, 152, 50), "taixiu/die-1"),
            Ui.Picture("light", InDisc(235, 258, 90), "effects/glow-disc").Faded(0.5f),
            Ui.Text("result", TextPlace.Mid(235, 274).Inside, "", new TextStyle(46, Weight.ExtraBold, Palette.GoldText).Outlined(7, "#5E0A1C")));
        Node dim = Ui.Surface("dim", All, new Surface(Palette.Ink.Fade(0.66f), 29), new Cover { Clicked = () => detail.popup.Close() });
        return new Node("detail", In(5, 5, 1090, 610), dim, panel, detail, detail.popup = new Popup { Scrim = dim, Window = panel }).Hidden();
    }

    public void Show(int session, int[] dice, int winner)
    {
        Node.Get<Label>("session").Text = $"Phiên #{session}";
        for (int i = 0; i < dice.Length; i++)
        {
            Node.Get<Picture>("die" + i).Name = $"taixiu/die-{dice[i]}";
        }

        Node.Get<Label>("result").Text = $"{(winner == Round.Tai ? "TÀI" : "XỈU")} {dice.Sum()}";
        Node.Find("light")!.Get<Picture>().Colour = winner == Round.Tai ? SKColor.Parse("#FF9A7A") : SKColor.Parse("#8FB0FF");
        popup.Open();
        Node.Find("light")!.ZoomTo(1.3f, OneBeat).With(loops: -1, backAndForth: true);
    }

    protected override void OnDisable() => Node.StopTweensBelow();
}
