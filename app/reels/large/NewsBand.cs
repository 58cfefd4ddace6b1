/*
 * Fetches the texts whenever the component is enabled and runs them through a clipped window from
 * right to left. The drift moves the label, OnUpdate notices when it has left, and Next swaps the
 * text and puts it back at the right edge. Without texts just the inner band is hidden, not the
 * group that holds the component, so a later enabling can ask again.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>Tells of great wins: one after the other runs through the band. Without any it is not there.</summary>
public sealed class NewsBand : Component
{
    private const float Speed = 80, Begins = 57, Ends = 22;

    private Node band = null!, window = null!, news = null!;
    private IReadOnlyList<string> texts = [];

    private NewsBand() { }

    /// <param name="box">Below the machine.</param>
    /// <param name="face">Of the band.</param>
    /// <param name="style">What is strong in it comes with the text.</param>
    public static Node Make(Box box, Drawing face, TextStyle style)
    {
        NewsBand look = new();
        return Ui.Group("news", box, look,
            Ui.Surface("band", All, face,
                Ui.Icon("speaker", In(18, (box.Height - 24) / 2, 24, 24), Palette.Gold2),
                new Node("window", In(Begins, 0, box.Width - Begins - Ends, box.Height), new Clip(),
                    Ui.Text("text", Left(0, box.Height / 2 + 0.36f * style.Size).Inside, "", style).With(new Drift(new(-Speed, 0))).As(out look.news)).As(out look.window)).Hidden().As(out look.band));
    }

    protected override void OnEnable() => this.SendAside(new OutgoingRequest("HONOUR"), answer =>
    {
        texts = [.. answer.ReadStringList().Where(static text => text.Length > 0).Select(AppUtil.OneLine)];
        band.Active = texts.Count > 0;
        Next();
    });

    private void Next()
    {
        if (texts.Count > 0)
        {
            string before = news.Get<Label>().Text;
            // With two or more different texts, the same one never runs twice in a row. If none
            // differs, the list holds nothing but the current text, which runs again.
            string[] others = [.. texts.Where(text => text != before)];
            news.Get<Label>().Text = others.Length > 0 ? others[Host.Random.Next(others.Length)] : before;
            news.X = window.Width;
        }
    }

    protected override void OnUpdate(double _)
    {
        // A text 400 wide has left the window once X is below -400.
        if (news.X < -news.Get<Label>().PreferredWidth)
        {
            Next();
        }
    }
}
