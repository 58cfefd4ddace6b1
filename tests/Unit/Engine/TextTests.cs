/*
 * Checks how text is cleaned, limited, laid out and drawn, from markup tags and typed accents to
 * line breaks, caret positions and visible pixels. Tests of input show a field in a TestHost,
 * click it to give it the focus, send text through the engine's Input or clipboard, and read the
 * field back. Layout tests create a TextLayout directly or ask a shown Label for its measurements,
 * while drawing tests search the bitmap from host.Draw for bright pixels. xUnit creates a new
 * instance for each case, so no case sees the host of another.
 */
using System.Diagnostics;
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class TextTests : IDisposable
{
    private readonly TestHost host = new();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("<color=red>đỏ</color> <#FFC63D>vàng</color>", "đỏ vàng")]
    [InlineData("1 < 2 và <b>3 > 2</b>", "1 < 2 và 3 > 2")]
    [InlineData("<script>x</script> <color=nothing>y", "<script>x</script> <color=nothing>y")]
    [InlineData("<b><i>a</b>b</i>", "ab")]
    public void Unknown_markup_tags_are_shown_as_text(string text, string plainText) =>
        Assert.Equal(plainText, Markup.RemoveTags(text));

    /// <summary>
    /// Only the bold tags around the escaped name are removed. The player's own color tags come
    /// back as literal text, so Escape has to survive RemoveTags without leaving traces of the
    /// escaping.
    /// </summary>
    [Fact]
    public void Markup_tags_typed_by_a_player_have_no_effect() =>
        Assert.Equal("<color=red>admin</color>: hi", Markup.RemoveTags("<b>" + Markup.Escape("<color=red>admin</color>") + "</b>: hi"));

    /// <summary>
    /// Accents arrive after their letter and in varying order. "e", acute, circumflex must give
    /// "ế", although standard Unicode composition would stop at "é" plus a loose circumflex. An
    /// accent without a combined form, as on "đ", or one that follows a space, stays a separate
    /// character.
    /// </summary>
    [Theory]
    [InlineData("Ma\u0302\u0301y Tra\u0306\u0301ng", "Mấy Trắng")]
    [InlineData("O\u031B\u0309 la\u0323\u0302p u\u0323\u031B \u0301x", "Ở lập ự \u0301x")]
    [InlineData("Ă\u0301 e\u0301\u0302 đ\u0301", "Ắ ế đ\u0301")]
    public void A_letter_and_its_separate_accents_become_one_character(string typed, string text)
    {
        // The limit is the length of the finished text, not of the typed one. The first case types
        // 13 characters into a field for 9, so the word fits only if merged accents use up no
        // length.
        TextField field = host.Show(Ui.Field("name", Box.InParent(0, 0, 300, 58), maxLength: text.Length)).Get<TextField>();
        host.Click("name");
        // One call per character makes each accent arrive apart from its letter, so it has to be
        // joined to text that was entered before it.
        foreach (char key in typed)
        {
            host.Engine.Input.TypeText(key.ToString());
        }

        host.RunFrame();
        Assert.Equal(text, field.Text);
        // The caret must end behind the merged text, at 9 in the first case, and not at the 13
        // characters that were typed.
        Assert.Equal((text.Length, 0), field.Selection);
    }

    /// <summary>
    /// The clipboard holds 16 characters for a field of 12. Cutting before cleaning would leave
    /// "KORVAL123", so the invisible characters must go before the limit is applied.
    /// </summary>
    [Fact]
    public void Pasting_a_code_removes_its_invisible_characters()
    {
        TextField field = host.Show(Ui.Field("code", Box.InParent(0, 0, 300, 58), maxLength: 12)).Get<TextField>();
        host.Click("code");
        host.Engine.Input.Clipboard.Text = "\uFEFF\u202DKORVAL\u200B1234\u202C\r\n";
        host.PressKey(Key.V, KeyModifiers.Control);
        Assert.Equal("KORVAL1234", field.Text);
        // Joiners between emoji are invisible too, but removing them would split the family into
        // three separate people, so they must be kept here.
        field.Text = "👨\u200D👩\u200D👧";
        Assert.Equal("👨\u200D👩\u200D👧", field.Text);
    }

    /// <summary>
    /// A line break becomes a space instead of vanishing, and "\r\n" gives one space, not two. The
    /// break at the very end leaves nothing behind.
    /// </summary>
    [Fact]
    public void Words_of_pasted_lines_stay_apart_in_a_field_with_one_line()
    {
        TextField field = host.Show(Ui.Field("message", Box.InParent(0, 0, 300, 58))).Get<TextField>();
        host.Click("message");
        host.Engine.Input.Clipboard.Text = "Xin chào\r\ncả nhà\n";
        host.PressKey(Key.V, KeyModifiers.Control);
        Assert.Equal("Xin chào cả nhà", field.Text);
    }

    /// <summary>
    /// The ideographic space and the tab at the end together leave a single space, so a run of
    /// white space is joined. A password keeps its no-break space, because a changed character
    /// would make it a different password.
    /// </summary>
    [Theory]
    [InlineData(TextFieldKind.Text, "Nguyễn\u00A0Văn\tAn\u3000\t", "Nguyễn Văn An ")]
    [InlineData(TextFieldKind.Password, "mat\u00A0khau", "mat\u00A0khau")] // sent exactly as typed
    public void Any_white_space_counts_as_a_space_except_in_a_password(TextFieldKind kind, string pasted, string expectedText)
    {
        TextField field = host.Show(Ui.Field("name", Box.InParent(0, 0, 300, 58), kind: kind)).Get<TextField>();
        host.Click("name");
        host.Engine.Input.Clipboard.Text = pasted;
        host.PressKey(Key.V, KeyModifiers.Control);
        Assert.Equal(expectedText, field.Text);
    }

    /// <summary>
    /// The emoji takes two UTF-16 units and the limit is 5. After "abcd" only one unit is free, and
    /// half a pair must not be inserted. "ab" has room for one of the two emoji, and "abc" is
    /// filled exactly.
    /// </summary>
    [Theory]
    [InlineData("abcd", "👍", "abcd")]
    [InlineData("ab", "👍👍", "ab👍")]
    [InlineData("abc", "👍", "abc👍")]
    public void An_emoji_beyond_the_length_limit_is_left_out_completely(string text, string inserted, string expectedText)
    {
        TextField field = host.Show(Ui.Field("name", Box.InParent(0, 0, 300, 58), maxLength: 5)).Get<TextField>();
        host.Click("name");
        // Pasting and composing must obey the same limit. The text is set again at the start of
        // each pass, so the second way does not begin with the result of the first.
        foreach (Action insert in (Action[])[Paste, Compose])
        {
            field.Text = text;
            insert();
            host.RunFrame();
            Assert.Equal(expectedText, field.Text);
        }

        void Paste()
        {
            host.Engine.Input.Clipboard.Text = inserted;
            host.PressKey(Key.V, KeyModifiers.Control);
        }

        void Compose()
        {
            host.Engine.Input.SetComposition(inserted);
            host.Engine.Input.CommitComposition();
        }
    }

    /// <summary>
    /// The full width is read before a maximum is set and serves as the reference. With the
    /// fraction 0.7 the label may take 59.5 to 70 percent of it, so shrinking far more than
    /// necessary fails as well.
    /// </summary>
    [Fact]
    public void A_long_line_shrinks_to_its_maximum_width()
    {
        Label label = new("Nguyễn Thị Ánh Tuyết", TextStyles.Name, Align.Left);
        host.Show(new("name", Box.InParent(0, 0, 1000, 40), label));
        float fullWidth = label.PreferredWidth;
        foreach (float fraction in (float[])[0.9f, 0.7f, 0.3f])
        {
            label.MaxWidth = fullWidth * fraction;
            Assert.InRange(label.PreferredWidth, fullWidth * fraction * 0.85f, fullWidth * fraction);
        }
    }

    /// <summary>
    /// The two amounts differ only in their last digit, so equal pictures would mean that this
    /// digit was cut off or became unreadable. The word before and the unit after the amount take
    /// further room from the 164 units of width.
    /// </summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("Theo ", "")]
    [InlineData("", "K")]
    public void An_amount_shows_its_last_digit_even_in_a_narrow_label(string word, string unit)
    {
        Label label = new("", TextStyles.Balance, Align.Right);
        host.Show(new("sum", Box.InParent(0, 0, 164, 40), label));
        Assert.False(DrawAmount("9,223,372,036,854,775,806").AsSpan().SequenceEqual(DrawAmount("9,223,372,036,854,775,807")));

        byte[] DrawAmount(string amount)
        {
            label.Text = word + amount + unit;
            using SKBitmap picture = host.Draw();
            // Bytes is a managed copy of the pixels, so it stays valid after the bitmap has been
            // disposed.
            return picture.Bytes;
        }
    }

    [Theory]
    [InlineData("\U0001F44D")]
    [InlineData("♥")]
    [InlineData("\u0378")] // in no font
    [InlineData("\uD83D")] // half a surrogate pair
    public void Characters_missing_from_the_font_still_draw_something_visible(string character)
    {
        host.Show(new("text", Box.InParent(100, 100, 100, 50), new Label(character, TextStyles.Body)));
        using SKBitmap picture = host.Draw();
        Assert.Contains(picture.Pixels, static pixel => pixel.Red > 100);
    }

    /// <summary>
    /// The first text breaks after its sentence, since both halves fit. In the third, a break after
    /// "Được." would leave 40 characters for a width that holds about 30, which would need a third
    /// line, so the usual word break remains. The second text must continue on the same line after
    /// "1.000.".
    /// </summary>
    [Theory]
    [InlineData("Bạn không đủ Gold để chơi. Vui lòng nạp thêm để chơi tiếp", "Bạn không đủ Gold để chơi.|Vui lòng nạp thêm để chơi tiếp")]
    [InlineData("Bạn có 1.000. Gold nạp hôm nay được nhân đôi", "Bạn có 1.000. Gold nạp hôm nay|được nhân đôi")]
    [InlineData("Được. Bạn không có đủ Gold để vào bàn chơi này", "Được. Bạn không có đủ Gold để|vào bàn chơi này")]
    public void Short_paragraphs_break_between_sentences_if_this_adds_no_line(string text, string lines)
    {
        using TextLayout layout = TextLayout.Create(host.Engine.Pictures.Fonts, text, usesMarkup: true, TextStyles.Body, 340, wrap: true, breakAtSentences: true);
        // The start and length of a line count characters of the source text. The space at a break
        // belongs to neither line, which is why the bar stands in its place.
        Assert.Equal(lines, string.Join('|', layout.Lines.Select(line => text.Substring(line.Start, line.Length))));
    }

    [Fact]
    public void A_click_never_places_the_caret_inside_an_emoji()
    {
        using TextLayout layout = TextLayout.Create(host.Engine.Pictures.Fonts, "a\U0001F44Db", usesMarkup: false, TextStyles.Body, 0, wrap: false);
        // The scan asks at whole x positions from the left edge to the right. The string has four
        // UTF-16 units, and index 2 would lie between the halves of the emoji. Distinct keeps the
        // order of first appearance, so the positions must also ascend.
        IEnumerable<int> caretPositions = Enumerable.Range(0, (int)layout.Width + 1).Select(x => layout.GetCharIndexAt(x, 0)).Distinct();
        Assert.Equal([0, 1, 3, 4], caretPositions);
    }

    /// <summary>
    /// Each property is changed after the label has been drawn or measured, so a cached layout
    /// would show up as an old value. The box spans the rows 100 to 400: centred text starts well
    /// below its top, and text with VerticalAlign 0 starts close to it. AutoSize then adapts the
    /// height but keeps the width of 130 that the wrapping depends on.
    /// </summary>
    [Fact]
    public void Label_changes_after_the_first_frame_take_effect()
    {
        Label label = new("Xin chào mọi người trong bàn nhé", TextStyles.Body, Align.Left) { Wrap = true };
        Node node = host.Show(new("text", Box.InParent(100, 100, 130, 300), label));
        Assert.InRange(FindTextTop(), 150, 230);
        label.VerticalAlign = 0;
        Assert.InRange(FindTextTop(), 100, 120);
        label.MaxLines = 1;
        Assert.Equal(1, label.LineCount);
        label.AutoSize = true;
        Assert.Equal(130, node.Width, 0.01f);
        Assert.Equal(label.PreferredHeight, node.Height, 0.01f);

        int FindTextTop()
        {
            using SKBitmap picture = host.Draw();
            // The pixels are stored row by row, so the index divided by the width is the row.
            // Without a bright pixel, -1 divided by the width gives 0, which lies outside both
            // expected ranges.
            return Array.FindIndex(picture.Pixels, static pixel => pixel.Red > 100) / picture.Width;
        }
    }

    [Theory]
    [InlineData("Hệ thống bảo trì. ")]
    [InlineData("<")]
    [InlineData("<b>x</i>")]
    [InlineData("x")]
    [InlineData("\U0001F44D")]
    public void The_layout_of_a_very_long_text_is_fast(string piece)
    {
        // The division keeps the total near 200,000 characters whatever the piece is: 18
        // characters are repeated 11,111 times, and the emoji with its two units 100,000 times.
        string text = string.Concat(Enumerable.Repeat(piece, 200_000 / piece.Length));
        Stopwatch stopwatch = Stopwatch.StartNew();
        foreach (bool wrap in (bool[])[false, true])
        {
            TextLayout.Create(host.Engine.Pictures.Fonts, text, usesMarkup: true, TextStyles.Body, 400, wrap).Dispose();
        }

        Assert.True(stopwatch.Elapsed.TotalSeconds < 15, $"{stopwatch.Elapsed.TotalSeconds} s"); // the layout takes minutes if every line examines all of the remaining text
    }

    [Fact]
    public void A_link_in_a_wrapped_text_can_be_clicked()
    {
        string? pressed = null;
        Label label = new("Xem thêm <link=https://korval.example/a>ở đây</link> nhé", TextStyles.Body, Align.Left) { Wrap = true, VerticalAlign = 0, LinkPressed = link => pressed = link };
        Node node = host.Show(new("text", Box.InParent(100, 100, 130, 200), label));
        Assert.Equal(2, label.LineCount);
        // The place of the link depends on the font, so a grid of points 10 units apart is clicked
        // until the callback reports a link. The points are relative to the node and have to be
        // converted to the canvas.
        for (float y = 5; y < 70 && pressed == null; y += 10)
        {
            for (float x = 5; x < 130 && pressed == null; x += 10)
            {
                host.ClickAt(node.ToCanvasPoint(new(x, y)));
            }
        }

        Assert.Equal("https://korval.example/a", pressed);
    }

    /// <summary>
    /// The first text contains its own line break and must still be limited to one line. The other
    /// two are cut with a tag before or around the wrapped words, and the final drawing shows that
    /// the shortened layout can be drawn without an exception.
    /// </summary>
    [Theory]
    [InlineData("Hi\nchào cả nhà", 1)]
    [InlineData("<b>Xin chào</b> mọi người trong bàn nhé", 1)]
    [InlineData("Xin chào <b>mọi người</b> trong bàn nhé", 2)]
    public void A_label_never_exceeds_its_maximum_number_of_lines(string text, int maxLines)
    {
        Label label = new(text, TextStyles.Body) { Wrap = true, MaxLines = maxLines };
        host.Show(new("text", Box.InParent(100, 100, 130, 200), label));
        Assert.Equal(maxLines, label.LineCount);
        host.Draw().Dispose();
    }

    /// <summary>
    /// These capitals carry two stacked accents, which need the most room above the letters. The
    /// box starts at row 100, so bright pixels must exist below that row, while row 98 must have no
    /// red at all.
    /// </summary>
    [Fact]
    public void Accented_capitals_stay_inside_their_line()
    {
        host.Show(new("text", Box.InParent(100, 100, 400, 1.45f * 60), new Label("ỔỄỶẤ", new(60, FontWeight.ExtraBold, SKColors.White))));
        using SKBitmap picture = host.Draw();
        Assert.Contains(Enumerable.Range(100, 80), y => GetRow(y).Any(pixel => pixel.Red > 128));
        Assert.DoesNotContain(GetRow(98), pixel => pixel.Red > 0);

        IEnumerable<SKColor> GetRow(int y) => Enumerable.Range(100, 400).Select(x => picture.GetPixel(x, y));
    }
}
