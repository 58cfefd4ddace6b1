using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>Tells of great wins: one after the other runs through the band. Without any it is not there.</summary>
public sealed class NewsTicker : Component
{
    private const float Speed = 80, LeftInset = 57, RightInset = 22;

    private Node band = null!, window = null!, newsText = null!;
    private IReadOnlyList<string> texts = [];

    private NewsTicker() { }

    /// <param name="box">Below the machine.</param>
    /// <param name="background">Of the band.</param>
    /// <param name="style">What is strong in it comes with the text.</param>
    public static Node Make(Box box, Drawing background, TextStyle style)
    {
        NewsTicker look = new();
        return Ui.Group("news", box, look,
            Ui.Surface("band", FillParent, background,
                Ui.Icon("speaker", InParent(18, (box.Height - 24) / 2, 24, 24), Palette.Gold2),
                new Node("window", InParent(LeftInset, 0, box.Width - LeftInset - RightInset, box.Height), new ClipMask(),
                    Ui.Text("text", Left(0, box.Height / 2 + 0.36f * style.Size).InParent, "", style).With(new DriftAnimation(new(-Speed, 0))).AssignTo(out look.newsText)).AssignTo(out look.window)).Hidden().AssignTo(out look.band));
    }

    protected override void OnEnable() => this.SendInBackground(new OutgoingRequest("HONOUR"), answer =>
    {
        texts = [.. answer.ReadStringList().Where(static text => text.Length > 0).Select(AppUtil.RemoveLineBreaks)];
        band.Active = texts.Count > 0;
        ShowNextText();
    });

    private void ShowNextText()
    {
        if (texts.Count > 0)
        {
            string before = newsText.Get<Label>().Text;
            string[] others = [.. texts.Where(text => text != before)];
            newsText.Get<Label>().Text = others.Length > 0 ? others[Host.Random.Next(others.Length)] : before;
            newsText.X = window.Width;
        }
    }

    protected override void OnUpdate(double _)
    {
        if (newsText.X < -newsText.Get<Label>().PreferredWidth)
        {
            ShowNextText();
        }
    }
}
