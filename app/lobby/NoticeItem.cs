using SkiaSharp;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>An item of the notice bar. It shows one or more notices, each with a star in front of it.</summary>
internal sealed class NoticeItem : Component
{
    /// <summary>Stands between the notices in the text of an item.</summary>
    public const char Separator = '\t';

    /// <summary>The size of the star, and the gap after each star and each notice.</summary>
    public const float StarSize = 14, Gap = 43;

    /// <summary>The notices that are shown.</summary>
    public string Text { get; private set; } = "";

    public static Node MakeNode(string text)
    {
        StackLayout layout = new() { AutoSize = true, Gap = Gap };
        NoticeItem item = new();
        Node node = new("item", Box.InParent(0, 0, 0, 40), layout, new DriftAnimation(new(-80, 0)), item) { Pivot = new(0, 0.5f) };
        item.Show(text);
        return node;
    }

    public void Show(string text)
    {
        Text = text;
        Node.DestroyChildren();
        foreach (string notice in SplitText(text))
        {
            Node.Add(
                new Node("star", Box.InParent(0, 0, StarSize, StarSize), new DrawingView(new NoticeStar())),
                Ui.Text("text", Left(0, 0).InParent, AppUtil.RemoveLineBreaks(notice), TextStyles.Secondary));
        }

        if (IsInScene)
        {
            Node.ArrangeChildrenNow();
        }
    }

    public static string[] SplitText(string text) =>
        text.Split(Separator, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    private sealed record NoticeStar : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            using SKPath star = CanvasExtensions.CreateStarPath(width / 2, height / 2, width / 2);
            canvas.DrawShape(star, "#FFF0B8 #FFC63D", 0, height);
        }
    }
}
