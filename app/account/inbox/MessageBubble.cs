/*
 * Builds and fills one row of a private conversation. MakeRow lays out an avatar and a bubble with
 * placeholder sizes, and Fill later writes a message into the row and derives the sizes from the
 * measured text. Fill sets everything that depends on the message, so a row can be filled again
 * with another one.
 */
using static Korval.Engine.Box;

namespace Korval.AccountUi.Inbox;

/// <summary>A row with one private message in a speech bubble: the player's own messages at the right, the partner's at the left.</summary>
internal static class MessageBubble
{
    private const float MaxTextWidth = 600, HorizontalPadding = 22, VerticalPadding = 12, AreaLeft = 70, AreaRight = 1006;
    private static readonly TextStyle partnerTextStyle = new(21, FontWeight.SemiBold, Palette.Outline);
    private static readonly TextStyle ownTextStyle = partnerTextStyle.WithFill(Palette.Cream);

    public static Node MakeRow() => new("said", InParent(0, 0, 1024, 54),
        Ui.Avatar("face", AroundPointInParent(24, 34, 20)),
        new Node("bubble", InParent(AreaLeft, 0, 100, 54),
            new DrawingView(),
            new Node("text", InParent(HorizontalPadding, VerticalPadding, MaxTextWidth, 30),
                new Label("", partnerTextStyle, Align.Left) { Wrap = true, UsesMarkup = false, VerticalAlign = 0 })));

    /// <summary>Shows a message, and makes the bubble and the row as large as its text.</summary>
    public static void Fill(Node row, PrivateMessage message, string partnerAvatar)
    {
        Label text = row.Get<Label>("text");
        text.Text = message.Text;
        text.Style = message.IsOwn ? ownTextStyle : partnerTextStyle;
        // An earlier Fill leaves the label as narrow as its old text, so the full width is
        // restored before anything is measured.
        text.Node.Width = MaxTextWidth;
        float width = Math.Min(MaxTextWidth, MathF.Ceiling(text.PreferredWidth) + 1);
        float height = text.PreferredHeight;
        text.Node.Box = InParent(HorizontalPadding, VerticalPadding, width, height);

        Node bubble = row.Find("bubble")!;
        float bubbleWidth = width + 2 * HorizontalPadding;
        row.Height = height + 2 * VerticalPadding;
        // An own bubble is placed by its right edge: text 101 wide gives a bubble of 145, which
        // starts at 1006 - 145 = 861.
        bubble.Box = InParent(message.IsOwn ? AreaRight - bubbleWidth : AreaLeft, 0, bubbleWidth, row.Height);
        bubble.Get<DrawingView>().Drawing = message.IsOwn
            ? new SpeechBubble(bubbleWidth + 14, row.Height - 3) { Fill = Palette.Selection }
            : new SpeechBubble(-14, row.Height - 3);
        Node avatar = row.Find("face")!;
        avatar.Active = !message.IsOwn;
        // The avatar follows the bottom of the row: a height of 54 puts its centre at 34, as in
        // MakeRow.
        avatar.Box = AroundPointInParent(24, row.Height - 20, 20);
        row.Get<Picture>("face/face").Name = partnerAvatar;
    }
}
