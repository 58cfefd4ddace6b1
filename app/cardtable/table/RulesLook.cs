using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>A rule in one or two lines, with cards as an example.</summary>
public sealed record Rule(string Name, string Text, params int[] Cards);

/// <summary>A page of the rules window, with up to five rules.</summary>
public sealed record RulePage(string Title, params Rule[] Rules);

/// <summary>The window with the rules of a card game. Each page has a tab.</summary>
public static class RulesLook
{
    private const float RowSpacing = 98, RowHeight = 90, CardHeight = 80;

    public static Node MakeNode(string game, CardDeck deck, params RulePage[] pages)
    {
        Node[] rows =
        [
            .. pages.Select((page, i) =>
                Ui.Group("page" + i, FillParent, [.. page.Rules.Select((rule, ruleIndex) => MakeRow(rule, ruleIndex, deck))])),
        ];
        ShowPage(0);
        return Ui.Dialog("rules", Ui.Window("window", OnCanvas(303, 160, 1100, 640), game, null,
            Ui.Tabs("pages", InParent(250, 48, 600, 52), ShowPage, [.. pages.Select(page => page.Title)]),
            Ui.Group("rows", FillParent, rows)), hasCloseButton: true, closesOnOutsidePress: true);

        void ShowPage(int pageIndex)
        {
            for (int i = 0; i < rows.Length; i++)
            {
                rows[i].Active = i == pageIndex;
            }
        }
    }

    private static Node MakeRow(Rule rule, int ruleIndex, CardDeck deck)
    {
        const float RightEdge = 1016, MinVisibleWidth = 31, MaxCardsWidth = 372;
        float width = CardHeight * deck.CardWidth / deck.CardHeight;

        // Cards may overlap, but at least 31 units of each stay visible if there is room.
        float minStep = Math.Min(MinVisibleWidth, MaxCardsWidth / rule.Cards.Length);
        float step = Math.Max((rule.Cards.Length > 5 ? 0.69f : 0.79f) * width, minStep);
        float firstCardX = RightEdge - width - (rule.Cards.Length - 1) * step;
        float textWidth = (rule.Cards.Length > 0 ? firstCardX : RightEdge) - 48;
        Label text = new(rule.Text, TextStyles.Secondary.WithSize(18), Align.Left) { Wrap = true, AutoSize = true };
        return Ui.Surface("rule" + ruleIndex, InParent(34, 116 + ruleIndex * RowSpacing, 1032, RowHeight), RowSurface.ForRow(ruleIndex),
            Ui.Group("lines", InParent(24, 1, textWidth, RowHeight), new StackLayout { IsVertical = true, Align = 0.5f },
                new Node("name", InParent(0, 0, textWidth, 26), new Label(rule.Name, TextStyles.Name.WithFill(Palette.Gold2), Align.Left)),
                new Node("text", InParent(0, 0, textWidth, 0), text)),
            Ui.Group("cards", FillParent,
            [
                .. rule.Cards.Select((card, i) =>
                    Ui.Picture("card", InParent(firstCardX + i * step, 5, width, CardHeight), deck.GetPictureName(card))),
            ]));
    }
}
