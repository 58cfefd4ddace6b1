/*
 * Plays the celebration of a win as one timed routine on a node tree that is built once. MakeNode
 * builds the tree hidden and stores the nodes that change later in the component's fields, which
 * Show relies on. Show resets those nodes, starts SpreadCards beside itself and brings in the sum
 * through ShowAmount. SpreadCards and ShowGuess fill the fan node with cards and arrows, and Show
 * empties it when it ends.
 */
using Korval.CardTable;
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>
/// The celebration of a collected prize: all cards of the round in a fan, with the guesses between them. The controls below
/// remain usable, so the player can start the next round immediately.
/// </summary>
internal sealed class WinCelebration : Component
{
    private const double ShownSeconds = 3, FadeOutSeconds = 0.14;
    private const double FlySeconds = 0.24, CardIntervalSeconds = 0.04, GuessPopInSeconds = 0.12;
    private const double AmountDropSeconds = 0.5, AmountCountUpSeconds = 1.5;
    /// <summary>
    /// Both arcs share a centre far below the celebration. Measured from the top of the window, a
    /// card at angle 0 rests at 836 - 620 = 216 and an arrow at 836 - 704 = 132, above the cards.
    /// </summary>
    private const float FanCentreX = 380, FanCentreY = 836, CardArcRadius = 620, GuessArcRadius = 704;
    private const float MaxAngleBetweenCards = 8.6f, MaxFanAngle = 52;

    private Node fan = null!, amountPlate = null!, ribbon = null!;
    private Label title = null!;
    private CountUp gold = null!;

    public static Node MakeNode()
    {
        WinCelebration celebration = new();
        Surface background = new("#E604061A #E604061A@81 #0004061A", 29);
        Surface bottomFade = new("#0027091C #FF27091C", 0); // fades into the colour of the window
        Surface plate = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3.5f };
        TextStyle titleStyle = new(40, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 8, OutlineColour = Palette.Red4 };
        CountUp amountCounter = new()
        {
            Seconds = AmountCountUpSeconds,
            ZoomFactor = 1.15f,
            FormatAmount = static gold => "+" + CaoThapControl.Money(gold),
        };
        // The area ends at 5 + 484 = 489, above the start and collect buttons at 497, so the input
        // blocker does not cover them. The group inside is shifted by -5 so that its children use
        // window coordinates.
        return Ui.Surface("won", InParent(5, 5, 750, 484), background, celebration, new ClipMask(29), new InputBlocker(),
            Ui.Group("all", InParent(-5, -5, CaoThapControl.Width, CaoThapControl.Height),
                new Node("rays", AroundPointInParent(FanCentreX, 230, 480), new LightRays(Palette.Gold2)).WithAlpha(0.8f),
                Ui.Picture("light", AroundPointInParent(FanCentreX, 230, 300), "effects/glow-disc"),
                Ui.Surface("foot", InParent(5, 399, 750, 90), bottomFade),
                Ui.Group("fan", FillParent).AssignTo(out celebration.fan),
                Ui.Picture("heap", AroundPointInParent(118, 378, 66), "shop/coins-3"),
                Ui.Picture("heap", AroundPointInParent(642, 384, 63), "shop/coins-2"),
                Ui.Picture("ribbon", InParent(130, 234, 500, 117), "effects/ribbon", null,
                    Ui.Text("title", TextPosition.Centre(250, 68, 300).InParent, "", titleStyle).AssignTo(out celebration.title))
                    .AssignTo(out celebration.ribbon),
                Ui.Surface("sum", InParent(184, 336, 392, 94), plate,
                    Ui.Text("gold", TextPosition.Centre(196, 70, 340).InParent, "", new(64, FontWeight.ExtraBold, Palette.GoldText))
                        .With(amountCounter)
                        .AssignTo(out celebration.gold))
                    .AssignTo(out celebration.amountPlate)))
            .Hidden();
    }

    /// <summary>Plays the celebration. It disappears at the end, or when the routine is stopped.</summary>
    public IEnumerator<Wait> Show(IReadOnlyList<DealtCard> dealtCards, RoundOutcome outcome)
    {
        Node.Active = true;
        try
        {
            Node.Transparency = 1;
            Node.Zoom = 1;
            Node.AnimateTransparency(0, AnimationSeconds.FadeScrim);
            amountPlate.Active = false;
            ribbon.Active = outcome.IsBigWin || outcome.IsJackpot;
            // A big win takes precedence if both flags are set, as it does for the sound. An
            // ordinary win gets the jackpot title too, but its ribbon is inactive.
            title.Text = outcome.IsBigWin ? WinBanner.BigWinTitle : WinBanner.JackpotTitle;
            // Runs alongside the waits below. The ninth card starts after about 0.32 s, so in a
            // long round cards still take off when the amount appears at 0.3 s.
            UntilDisabled.Run(SpreadCards(dealtCards));
            yield return 0.3;
            PlaySound(outcome switch
            {
                { IsBigWin: true } => "big_win_1",
                { IsJackpot: true } => "big_win_3",
                _ => "win_2",
            });
            ShowAmount(outcome.WinAmount);
            yield return this.WaitForVisibleSeconds(ShownSeconds - 0.3);
            Node.ZoomTo(0.95f, FadeOutSeconds);
            yield return Node.AnimateTransparency(1, FadeOutSeconds);
        }
        finally
        {
            // Also runs if the routine is disposed during a wait, so that no cards or tweens are
            // left over for the next celebration.
            Node.StopTweensInSubtree();
            fan.DestroyChildren();
            Node.Active = false;
        }
    }

    private IEnumerator<Wait> SpreadCards(IReadOnlyList<DealtCard> dealtCards)
    {
        // Up to seven cards lie 8.6 degrees apart, as 52 / 6 is still larger. From eight on, the
        // step shrinks to keep the fan 52 degrees wide: 52 / 7 = 7.43. Math.Max keeps the divisor
        // at 1 for a single card.
        float angleStep = Math.Min(MaxAngleBetweenCards, MaxFanAngle / Math.Max(1, dealtCards.Count - 1));
        float firstAngle = -angleStep * (dealtCards.Count - 1) / 2;
        // The row holds only the latest 11 cards. With 14 cards this is 3, so cards 0 to 3 take
        // off from the leftmost place and card 13 from place 10.
        int firstCardInRow = Math.Max(0, dealtCards.Count - CardArea.MaxCardsInRow);
        for (int i = 0; i < dealtCards.Count; i++)
        {
            CardPosition positionInRow = CardArea.GetPositionInRow(Math.Max(0, i - firstCardInRow));
            Node card = CardView.MakeNode(dealtCards[i].Card, positionInRow);
            fan.Add(card);
            card.FlyTo(GetFanPosition(firstAngle + i * angleStep, CardArcRadius, 1.1f), FlySeconds);
            card.Get<CardView>().GlowStrength = i == dealtCards.Count - 1 ? 1 : 0;
            PlaySound("card_start");
            if (dealtCards[i].Choice is { } guess and not Choice.NewRound)
            {
                ShowGuess(guess, firstAngle + (i - 0.5f) * angleStep);
            }

            yield return CardIntervalSeconds;
        }
    }

    private void ShowGuess(Choice guess, float angle)
    {
        CardPosition position = GetFanPosition(angle, GuessArcRadius, 1);
        // MakePosition has turned y into a distance from the bottom edge; this box needs the
        // distance from the top again.
        Node arrow = Ui.Picture("guess", AroundPointInParent(position.Centre.X, CaoThapControl.Height - position.Centre.Y, 23), RoundControls.GetArrowPicture(guess));
        arrow.Rotation = position.Tilt;
        arrow.Zoom = 0;
        fan.Add(arrow);
        arrow.ZoomTo(1, GuessPopInSeconds).With(Ease.BackOut, delay: FlySeconds);
    }

    private static CardPosition GetFanPosition(float angle, float radius, float scale)
    {
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        // Angle 0 points straight up and positive angles lead to the right, so the tilt takes the
        // opposite sign.
        return CardArea.MakePosition(FanCentreX + radius * sin, FanCentreY - radius * cos, scale, -angle);
    }

    private void ShowAmount(long winAmount)
    {
        amountPlate.Active = true;
        amountPlate.Transparency = 1;
        amountPlate.AnimateTransparency(0, FlySeconds);
        amountPlate.DropOntoScreen(5, AmountDropSeconds);
        gold.Show(0, immediately: true);
        gold.Show(winAmount);
    }
}
