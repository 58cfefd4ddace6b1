using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

internal static class PhomLook
{
    /// <summary>The position from which dealt and drawn cards fly.</summary>
    public static readonly CardPosition DeckPosition = CardPosition.At(809, 394, 80);

    private static readonly PlayerCardsLayout ownLayout = new(
        PileCorner: (240, 742),
        Melds: GetOwnMeldCardPosition,
        Discards: CardLayouts.StartingAt(1183, 580, 103, -65),
        RevealedHand: CardLayouts.StartingAt(425, 760, 110, 65))
    {
        AddsDiscardsOnLeft = true,
    };

    private static readonly PlayerCardsLayout rightLayout = new(
        PileCorner: (1396, 312),
        Melds: GetColumnLayout(1300, 376, 65),
        Discards: CardLayouts.StartingAt(1206, 398, 80, -65),
        RevealedHand: GetRevealedHandLayout(1392))
    {
        AddsDiscardsOnLeft = true,
    };

    private static readonly PlayerCardsLayout topLayout = new(
        PileCorner: (918, 100),
        Melds: GetRowLayout(618, 266, 80, 65, 580),
        Discards: CardLayouts.StartingAt(1010, 146, 80, 65),
        RevealedHand: CardLayouts.StartingAt(705, 412, 62, 30));

    private static readonly PlayerCardsLayout leftLayout = new(
        PileCorner: (232, 312),
        Melds: GetColumnLayout(326, 376, 65),
        Discards: CardLayouts.StartingAt(420, 398, 80, 65),
        RevealedHand: GetRevealedHandLayout(234));

    public static Node MakeNode()
    {
        PhomController table = new();
        EatHint hint = new();
        FullHandEffect fullHand = new();
        OwnHand hand = new() { Layout = CardLayouts.StartingAt(425, 740, 146, 90), DeckPosition = DeckPosition };
        return TableLook.MakeNode(table, new()
        {
            Seats = SeatLayout.FourSeats,
            Cards =
            [
                WinEffect.MakeNode().AssignTo(out fullHand.winEffect),
                fullHand.MakeDrum(),
                Ui.Picture("eat glow", AroundPointOnCanvas(0, 0, 180), "effects/glow-disc").Hidden().AssignTo(out hint.glow),
                CardDeck.Standard.MakePile("deck", 813, 400, 80).Hidden().AssignTo(out table.deck),
                PlayerCards.MakeNode(1, rightLayout).AssignTo(out table.players[1]),
                PlayerCards.MakeNode(2, topLayout).AssignTo(out table.players[2]),
                PlayerCards.MakeNode(3, leftLayout).AssignTo(out table.players[3]),
            ],
            Hand =
            [
                PlayerCards.MakeNode(0, ownLayout).AssignTo(out table.players[0]),
                new Node("eat way", FillParent, hint.AssignTo(out table.eatHint)),
                Ui.Group("own hand", FillParent,
                    CardGlow.MakeNode("meld light", CardGlow.JadePicture).AssignTo(out table.meldGlow),
                    new Node("hand", FillParent, hand.AssignTo(out hint.hand).AssignTo(out table.hand)),
                    MeldLabels.MakeNode().AssignTo(out table.meldLabels)).AssignTo(out table.ownHandArea),
                new Node("own points", InParent(0, 0, 100, 48),
                    new TextTag { TextSize = 24 },
                    new Node("title", FillParent, new Label("", TextStyles.Name)))
                    .Hidden()
                    .AssignTo(out table.ownPointsTag),
                fullHand.MakeNode().AssignTo(out table.fullHandEffect),
            ],
            Buttons =
            [
                MakePrimaryButton("eat", "Ăn", "eat", "eat").AssignTo(out table.eat),
                MakePrimaryButton("take", "Bốc bài", "take", "take").AssignTo(out table.take),
                MakeSecondaryButton("take instead", "Bốc bài", "take", "eat").AssignTo(out table.drawInsteadOfEatingButton),
                MakePrimaryButton("remove", "Đánh", "remove", "remove").AssignTo(out table.remove),
                MakePrimaryButton("drop", "Hạ phỏm", "drop", "drop", () => !table.HasLaidAllMelds).AssignTo(out table.layMeldsButton),
                MakeSecondaryButton("drop2", "Hạ bài đã chọn", "drop2", "drop", () => !table.HasLaidAllMelds)
                    .AssignTo(out table.laySelectedCardsButton),
                MakeActionButton("send", 884, "Gửi bài", ButtonColour.Blue, "send", "drop", () => !table.HasLaidAllMelds)
                    .AssignTo(out table.send),
                MakePrimaryButton("send now", "Gửi bài", "send", "drop", () => table.HasLaidAllMelds)
                    .AssignTo(out table.addToOthersMeldsButton),
                MakeSecondaryButton("send no more", "Không gửi nữa", "drop", "drop", () => table.HasLaidAllMelds)
                    .AssignTo(out table.stopAddingToMeldsButton),
            ],
            HelpWindow = PhomRules.MakeNode(),
        });

        // An action can have two buttons: a gold one for states in which it is the main choice, and a blue one for the others.
        Node MakePrimaryButton(string name, string text, string action, string state, Func<bool>? isVisible = null) =>
            MakeActionButton(name, 732, text, ButtonColour.Gold, action, state, isVisible);

        Node MakeSecondaryButton(string name, string text, string action, string state, Func<bool>? isVisible = null) =>
            MakeActionButton(name, 808, text, ButtonColour.Blue, action, state, isVisible);

        Node MakeActionButton(
            string name, float top, string text, ButtonColour colour, string action, string state, Func<bool>? isVisible = null) =>
            Ui.Button(name, OnCanvas(1406, top, 270, 60), text, colour, () => table.stateBtnActions(action), fontSize: 25)
                .With(new VisibleInStates(state) { Condition = isVisible })
                .Hidden();
    }

    // ---- card layouts

    private static CardPosition GetOwnMeldCardPosition(int index, int count)
    {
        // Fewer than three cards are always eaten cards, whose melds are still in the hand.
        const float EatenCardSpacing = 90, LaidCardSpacing = 65;
        return GetRowLayout(420, 566, 122, count < 3 ? EatenCardSpacing : LaidCardSpacing, 550)(index, count);
    }

    // The cards move closer together if the row would be wider than maxWidth.
    private static CardLayout GetRowLayout(float left, float top, float cardWidth, float cardSpacing, float maxWidth) => (index, count) =>
        CardPosition.At(left + index * Math.Min(cardSpacing, (maxWidth - cardWidth) / Math.Max(1, count - 1)), top, cardWidth);

    // The first card lies at the top. The cards move closer together if the column would be too high.
    private static CardLayout GetColumnLayout(float left, float centreY, float maxCardSpacing) => (index, count) =>
    {
        const float MaxHeight = 420;
        float spacing = Math.Min(maxCardSpacing, MaxHeight / Math.Max(1, count - 1));
        return CardPosition.At(left, centreY + (count / 2 - (count - 1 - index)) * spacing, 80);
    };

    private static CardLayout GetRevealedHandLayout(float left) => (index, count) =>
    {
        const float CentreY = 356, CardSpacing = 42, CardHeight = 112;
        return CardPosition.At(left, CentreY - ((count - 1) * CardSpacing + CardHeight) / 2 + index * CardSpacing, 80);
    };
}
