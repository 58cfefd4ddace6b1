using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>A rule in a line or two, with cards that show it.</summary>
public sealed record Rule(string Name, string Text, params int[] Cards);

/// <summary>Up to five rules that belong together.</summary>
public sealed record RulePage(string Title, params Rule[] Rules);

/// <summary>The window that explains a card game, a tab for each page.</summary>
public static class RulesLook
{
    private const float RowStep = 98, RowHeight = 90, CardHeight = 80;

    public static Node Make(string game, CardDeck deck, params RulePage[] pages)
    {
        Node[] rows = [.. pages.Select((page, i) => Ui.Group("page" + i, All, [.. page.Rules.Select((rule, line) => Row(rule, line, deck))]))];
        ShowPage(0);
        return Ui.Dialog("rules", Ui.Window("window", On(303, 160, 1100, 640), game, null,
            Ui.Tabs("pages", In(250, 48, 600, 52), ShowPage, [.. pages.Select(page => page.Title)]),
            Ui.Group("rows", All, rows)), close: true, pressBeside: true);

        void ShowPage(int shown)
        {
            for (int i = 0; i < rows.Length; i++)
            {
                rows[i].Active = i == shown;
            }
        }
    }

    private static Node Row(Rule rule, int line, CardDeck deck)
    {
        const float Right = 1016, Seen = 31, Widest = 372;
        float width = CardHeight * deck.Width / deck.Height;
        float step = Math.Max((rule.Cards.Length > 5 ? 0.69f : 0.79f) * width, Math.Min(Seen, Widest / rule.Cards.Length)); // narrow cards lie side by side
        float first = Right - width - (rule.Cards.Length - 1) * step;
        float room = (rule.Cards.Length > 0 ? first : Right) - 48;
        return Ui.Surface("rule" + line, In(34, 116 + line * RowStep, 1032, RowHeight), RowSurface.Of(line),
            Ui.Group("lines", In(24, 1, room, RowHeight), new Row { Downwards = true, Align = 0.5f },
                new Node("name", In(0, 0, room, 26), new Label(rule.Name, Texts.Name.In(Palette.Gold2), Align.Left)),
                new Node("text", In(0, 0, room, 0), new Label(rule.Text, Texts.Secondary.Sized(18), Align.Left) { Wrap = true, Fit = true })),
            Ui.Group("cards", All, [.. rule.Cards.Select((card, i) => Ui.Picture("card", In(first + i * step, 5, width, CardHeight), deck.Picture(card)))]));
    }
}
