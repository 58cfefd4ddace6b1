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
        Node[] rows = [.. pages.Select((page, i) => Ui.Group("page" + i, FillParent, [.. page.Rules.Select((rule, line) => Row(rule, line, deck))]))];
        ShowPage(0);
        return Ui.Dialog("rules", Ui.Window("window", On(303, 160, 1100, 640), game, null,
            Ui.Tabs("pages", InParent(250, 48, 600, 52), ShowPage, [.. pages.Select(page => page.Title)]),
            Ui.Group("rows", FillParent, rows)), close: true, closesOnOutsidePress: true);

        void ShowPage(int pageIndex)
        {
            for (int i = 0; i < rows.Length; i++)
            {
                rows[i].Active = i == pageIndex;
            }
        }
    }

    private static Node Row(Rule rule, int line, CardDeck deck)
    {
        const float Right = 1016, Seen = 31, Widest = 372;
        float width = CardHeight * deck.CardWidth / deck.CardHeight;
        float step = Math.Max((rule.Cards.Length > 5 ? 0.69f : 0.79f) * width, Math.Min(Seen, Widest / rule.Cards.Length)); // narrow cards lie side by side
        float first = Right - width - (rule.Cards.Length - 1) * step;
        float room = (rule.Cards.Length > 0 ? first : Right) - 48;
        return Ui.Surface("rule" + line, InParent(34, 116 + line * RowStep, 1032, RowHeight), RowSurface.ForRow(line),
            Ui.Group("lines", InParent(24, 1, room, RowHeight), new StackLayout { IsVertical = true, Align = 0.5f },
                new Node("name", InParent(0, 0, room, 26), new Label(rule.Name, TextStyles.Name.WithFill(Palette.Gold2), Align.Left)),
                new Node("text", InParent(0, 0, room, 0), new Label(rule.Text, TextStyles.Secondary.WithSize(18), Align.Left) { Wrap = true, AutoSize = true })),
            Ui.Group("cards", FillParent, [.. rule.Cards.Select((card, i) => Ui.Picture("card", InParent(first + i * step, 5, width, CardHeight), deck.GetPictureName(card)))]));
    }
}
