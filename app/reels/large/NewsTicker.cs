using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>A band with scrolling messages about big wins, one at a time. The band is hidden if there are no messages.</summary>
public sealed class NewsTicker : Component
{
    private const float Speed = 80, LeftInset = 57, RightInset = 22;

    private Node band = null!, textArea = null!, newsText = null!;
    private IReadOnlyList<string> texts = [];

    private NewsTicker() { }

    /// <param name="box">The position of the band, below the machine.</param>
    /// <param name="background">The background of the band.</param>
    /// <param name="style">The basic style. The texts contain markup for emphasis.</param>
    public static Node MakeNode(Box box, Drawing background, TextStyle style)
    {
        NewsTicker ticker = new();
        Box textBox = InParent(LeftInset, 0, box.Width - LeftInset - RightInset, box.Height);
        ticker.newsText = Ui.Text("text", Left(0, box.Height / 2 + 0.36f * style.Size).InParent, "", style)
            .With(new DriftAnimation(new(-Speed, 0)));
        return Ui.Group("news", box, ticker,
            Ui.Surface("band", FillParent, background,
                Ui.Icon("speaker", InParent(18, (box.Height - 24) / 2, 24, 24), Palette.Gold2),
                new Node("window", textBox, new ClipMask(), ticker.newsText).AssignTo(out ticker.textArea))
                .Hidden().AssignTo(out ticker.band));
    }

    protected override void OnEnable() => this.SendInBackground(new OutgoingRequest("HONOUR"), reply =>
    {
        texts = [.. reply.ReadStringList().Where(static text => text.Length > 0).Select(AppUtil.RemoveLineBreaks)];
        band.Active = texts.Count > 0;
        ShowNextText();
    });

    private void ShowNextText()
    {
        if (texts.Count > 0)
        {
            string previousText = newsText.Get<Label>().Text;
            string[] otherTexts = [.. texts.Where(text => text != previousText)];
            newsText.Get<Label>().Text = otherTexts.Length > 0 ? otherTexts[Host.Random.Next(otherTexts.Length)] : previousText;
            newsText.X = textArea.Width;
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
