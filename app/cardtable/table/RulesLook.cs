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
        return Ui.Dialog("rules", Ui.Window("window", On(303, 160, 1100, 640), game, static () => { },
            Ui.Tabs("pages", In(250, 48, 600, 52), ShowPage, [.. pages.Select(page => page.Title)]),
            Ui.Group("rows", All, rows)), pressBeside: true);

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
        const float Right = 1016;
        float width = CardHeight * deck.Width / deck.Height, step = rule.Cards.Length > 5 ? 0.69f * width : 0.79f * width;
        float first = Right - width - (rule.Cards.Length - 1) * step;
        return Ui.Surface("rule" + line, In(34, 116 + line * RowStep, 1032, RowHeight), RowSurface.Of(line),
            Ui.Text("name", TextPlace.Left(24, 28).Inside, rule.Name, Texts.Name.In(Palette.Gold2)),
            Ui.Paragraph("text", In(24, 33, (rule.Cards.Length > 0 ? first : Right) - 48, 52), rule.Text, Texts.Secondary.Sized(18)),
            Ui.Group("cards", All, [.. rule.Cards.Select((card, i) => Ui.Picture("card", In(first + i * step, 5, width, CardHeight), deck.Picture(card)))]));
    }
}
