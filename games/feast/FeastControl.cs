/*
 * Shows the shared round in a window and turns clicks into bets. MakeNode builds the controls and
 * fills the fields; OnCreated then supplies the round and the payout helper, which the event
 * handlers need. JoinGame subscribes to the round, and from then on OnRoundEvent either redraws
 * everything through ShowRound and BeginPhase or refreshes only pots, bets or prizes. BeginPhase
 * owns phaseRoutine, the single running animation of the bowl or the dice. Clicks change
 * round.Bets locally, and only SendBets passes chips on to the round.
 */
using System.Numerics;
using Korval.Boot.Chat;
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The window of Bầu Cua. It shows the round that all players share, and sends the player's bets.</summary>
internal sealed class FeastControl : MiniGame
{
    private readonly GamePanel statisticsPanel = FaceFrequencyChart.MakePanel();
    /// <summary>
    /// Indexed by face number, the same index that the dice, the pots and the bets of the round
    /// use.
    /// </summary>
    private readonly BetField[] betFields = new BetField[DieFace.Count];
    private readonly RoundClock clock = new();
    private readonly ChipPicker chips;
    private readonly BetButtons betButtons;

    // Parts of the window, assigned in MakeNode.
    private Label roundNumberLabel = null!;
    private DiceBowl bowl = null!;
    private ResultStrip resultStrip = null!;
    private Node sparks = null!;

    /// <summary>
    /// Null until OnCreated. The history panel therefore receives a lambda that reads this field
    /// when called, not the value at the time the panel is built.
    /// </summary>
    private FeastRound round = null!;
    private RoundPayout payout = null!;
    /// <summary>
    /// The seconds last drawn by OnUpdate. Null equals no number, so it forces the next update to
    /// draw the clock.
    /// </summary>
    private int? shownSeconds;

    /// <summary>Animates the current phase. It is stopped when the next phase begins.</summary>
    private Routine? phaseRoutine;

    /// <summary>The round in which the player was last reminded to confirm the bets.</summary>
    private int? lastReminderRoundNumber;

    private FeastControl()
    {
        chips = new(SetBet, OpenAnotherBet, SetAnotherBet);
        betButtons = new(DoAction);
    }

    public override string Key => FeastGame.Info.ServerKey;

    // ---- creation

    /// <summary>Creates the window. Positions are relative to its top left corner.</summary>
    public static Node MakeNode()
    {
        // The faces form a grid of three columns. Face 4 is in column 4 % 3 = 1 and row 4 / 3 = 1,
        // which gives x = 26 + 264 = 290 and y = 64 + 228 = 292. Spreading the Select into Content
        // runs it, and that is what fills betFields.
        FeastControl game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Bầu Cua",
            Box = OnCanvas(263, 128, 1180, 680),
            Picture = "feast/window",
            DragHandleDotsX = 876,
            ToastOffset = 46,
            CornerButtons = [("chat", game.OpenChat)],
            Panels =
            [
                FeastPanels.Guide(),
                FeastPanels.History(game.AreDiceHidden, () => game.round.Bets.HasConfirmedBets),
                game.statisticsPanel,
            ],
            Content =
            [
                Ui.Text("number", TextPosition.Left(226, 46).InParent, "", new(18, FontWeight.SemiBold, Palette.Rose))
                    .With(new HiddenInSmallWindow()).AssignTo(out game.roundNumberLabel),
                .. DieFace.All.Select((face, i) =>
                    BetField.MakeNode(face, InParent(26 + i % 3 * 264, 64 + i / 3 * 228, 250, 214), () => game.BetPerElement(i))
                        .AssignTo(out game.betFields[i])),
                game.clock.LargeClock,
                DiceBowl.MakeNode().AssignTo(out game.bowl),
                ResultStrip.MakeNode().AssignTo(out game.resultStrip),
                game.clock.SmallClock,
                game.chips.ChipButtons,
                game.betButtons.Node,
                Ui.Group("sparks", FillParent).AssignTo(out game.sparks),
                game.chips.ValuePanel,
            ],
        });
    }

    protected override void OnCreated()
    {
        // The round must be fetched before the payout helper is built, because the helper receives
        // it together with the betFields array.
        round = Host.Get<FeastRound>();
        payout = new(this, round, betFields);
        SetBet(1_000);
    }

    protected override void JoinGame()
    {
        chips.CloseValuePanel();
        payout.ForgetUnseenPrizes();
        // Listening starts before Enter, so an event raised while entering is not missed.
        // ShowRound then draws whatever is already known, without waiting for an event.
        round.EventOccurred.Listen(UntilDisabled, OnRoundEvent);
        round.Enter();
        ShowRound(immediately: true);
    }

    public void OpenChat()
    {
        GameWindow window = Node.Get<GameWindow>();
        Host.Get<ChatManager>().OpenChat("chatFeast", UntilDisabled, window.Window, window.AssignedPositionChanged);
    }

    // ---- round

    private void OnRoundEvent(RoundEvent roundEvent)
    {
        switch (roundEvent)
        {
            case RoundEvent.StateReceived:
                Node.FadeInContent(() => ShowRound(immediately: true));
                break;
            case RoundEvent.PhaseBegan:
                // The new phase is drawn first, so BeginPhase has normally told the payout helper
                // about it before the late prizes are shown.
                ShowRound(immediately: false);
                payout.ShowPrizesOfPreviousRound();
                break;
            case RoundEvent.PotsChanged:
                ShowPots();
                ShowBets();
                break;
            case RoundEvent.BetAccepted:
                ShowBets();
                ShowToast("Đặt cửa thành công", ToastKind.Success);
                break;
            case RoundEvent.PrizesReceived:
                payout.OnPrizesReceived();
                break;
        }
    }

    /// <param name="immediately">True to skip the animations, for example when the player has just opened the window.</param>
    private void ShowRound(bool immediately)
    {
        // Makes OnUpdate redraw the clock even if the new phase happens to start with the same
        // number of seconds.
        shownSeconds = null;
        roundNumberLabel.Text = round.Number > 0 ? $"#{round.Number}" : "";
        ShowPots();
        // The bowl appears for shaking and stays as long as the round has dice. The clock switches
        // to its small form for exactly that time.
        bool isBowlVisible = round.Dice != null || round.Phase == RoundPhase.Shaking;
        bowl.Node.Active = isBowlVisible;
        clock.ShowPhase(round, isSmall: isBowlVisible);
        resultStrip.IsLidBehind = round.Dice != null;
        if (immediately || round.Phase != RoundPhase.Result)
        {
            resultStrip.Show(round.Results); // the result of this round is added only when the lid is off
        }

        // Skipping BeginPhase also leaves phaseRoutine running, so an uncovering that is still in
        // progress can reach payout.OnDiceShown.
        if (!immediately && round.Phase == RoundPhase.Preparation && payout.IsOutcomePending)
        {
            ShowBets(); // the player does not know yet whether they have won, so the last result stays visible
        }
        else
        {
            BeginPhase(immediately);
        }
    }

    private void BeginPhase(bool immediately)
    {
        // UncoverDice ends in an endless loop, so without this stop the winning faces would keep
        // hopping in the next phase.
        phaseRoutine?.Stop();
        payout.OnPhaseBegan();
        // Old sparks and marks are removed in every case except the animated start of the result.
        // An immediate result is cleared too, because UncoverDice then lights the faces afresh.
        if (immediately || round.Phase != RoundPhase.Result)
        {
            sparks.DestroyChildren();
            Array.ForEach(betFields, static field => field.Clear());
        }

        switch (round.Phase)
        {
            case RoundPhase.Shaking:
                statisticsPanel.Close();
                // Closes the fields and buttons but does not redraw the bets. Unconfirmed chips
                // stay visible until the bowl has fallen and calls HideUnconfirmedBets.
                UpdateBetControls();
                phaseRoutine = UntilDisabled.Run(bowl.Shake(round.PhaseEndTime, immediately, onFallen: HideUnconfirmedBets));
                break;
            case RoundPhase.Result:
                ShowBets();
                phaseRoutine = UntilDisabled.Run(UncoverDice(round.Dice ?? [], immediately));
                break;
            default:
                ShowBets();
                if (round.Dice != null)
                {
                    bowl.ShowDice(round.Dice); // the dice stay visible until betting opens again
                }

                break;
        }
    }

    private void ShowPots()
    {
        // Null is passed until the state of the round is known, so an unknown pot is distinguished
        // from a pot of 0.
        for (int face = 0; face < betFields.Length; face++)
        {
            betFields[face].ShowPot(round.IsStateKnown ? round.Pots[face] : null);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        int remainingSeconds = round.RemainingSeconds;
        // Everything below runs only when the displayed number changes, so the tick sounds once
        // per second and not on each update. It is heard at 5, 4, 3, 2 and 1, but not at 0.
        if (remainingSeconds == shownSeconds)
        {
            return;
        }

        shownSeconds = remainingSeconds;
        clock.ShowSeconds(round);
        if (round.Phase == RoundPhase.Bet && remainingSeconds is > 0 and <= 5)
        {
            PlayCountdownTick(clock.SecondsLabel);
        }
    }

    // ---- chips

    /// <summary>Selects the chip with the given value.</summary>
    public void SetBet(int gold) => chips.Select(gold);

    /// <summary>Opens the panel in which the player types the value of the custom chip.</summary>
    public void OpenAnotherBet() => chips.OpenValuePanel();

    /// <param name="clear">True to clear the typed value. False to select the custom chip with this value.</param>
    public void SetAnotherBet(bool clear)
    {
        if (clear)
        {
            chips.ClearCustomChip();
        }
        else
        {
            chips.SelectCustomChip();
        }
    }

    // ---- bets

    /// <summary>Places the selected chip on a face.</summary>
    public void BetPerElement(int face)
    {
        if (round.Phase != RoundPhase.Bet)
        {
            return;
        }

        RemindToConfirm();
        round.Bets.PlaceChip(face, chips.SelectedValue ?? 0);
        PlaySound("bet");
        ShowBets();
    }

    private void RepeatLastBet(int multiplier)
    {
        round.Bets.RepeatLastBet(multiplier);
        // The reminder makes sense only if chips are waiting to be confirmed after the repeat.
        if (round.Bets.HasUnsentBets)
        {
            RemindToConfirm();
        }
    }

    private void RemindToConfirm()
    {
        // Placing and repeating share this field, so together they give one reminder per round. It
        // starts as null, which differs from any round number.
        if (lastReminderRoundNumber != round.Number)
        {
            lastReminderRoundNumber = round.Number;
            ShowToast("Bấm Xác nhận để hoàn tất đặt cược", ToastKind.Hint);
        }
    }

    // While betting is open, all placed chips are visible, afterwards only those that the server has confirmed.
    private void ShowBets()
    {
        IReadOnlyList<int> shownBets = round.Phase == RoundPhase.Bet ? round.Bets.CurrentBets : round.Bets.ConfirmedBets;
        for (int face = 0; face < betFields.Length; face++)
        {
            // A face counts as confirmed only if the whole shown amount is. With 6,000 shown and
            // 5,000 confirmed, it is marked unconfirmed. Once betting has closed, both values come
            // from the same list and always match.
            betFields[face].ShowOwnBet(shownBets[face], isConfirmed: shownBets[face] == round.Bets.ConfirmedBets[face]);
        }

        UpdateBetControls();
    }

    private void UpdateBetControls()
    {
        bool isBettingOpen = round.Phase == RoundPhase.Bet;
        betButtons.Update(round.Bets, isBettingOpen);
        Array.ForEach(betFields, field => field.IsBettingOpen = isBettingOpen);
    }

    private void HideUnconfirmedBets()
    {
        // Runs as the onFallen callback of the shake. The phase is no longer Bet, so the ShowBets
        // call below switches to the confirmed amounts.
        if (round.Bets.HasUnsentBets)
        {
            // Without this message, the player could think that the vanishing chips were accepted.
            ShowToast("Hết giờ. Cược chưa xác nhận không được tính.");
        }

        ShowBets();
    }

    /// <param name="action">One of the actions of <see cref="BetButtons"/>.</param>
    public void DoAction(string action)
    {
        // If doubling is not possible, its guard fails and no case runs. The bets are then merely
        // redrawn.
        switch (action)
        {
            case BetButtons.Repeat:
                RepeatLastBet(1);
                break;
            case BetButtons.Double when round.Bets.CanDoubleLastBet:
                RepeatLastBet(2);
                break;
            case BetButtons.Remove:
                round.Bets.RemoveUnsentChips();
                break;
            case BetButtons.Confirm:
                SendBets();
                break;
        }

        ShowBets();
    }

    private void SendBets()
    {
        int[] unsentBets = round.Bets.GetUnsentBets();
        // Added as long because Sum over int throws on overflow: two bets of 1,500,000,000 make
        // 3,000,000,000, above the int maximum of 2,147,483,647.
        long total = unsentBets.Sum(static bet => (long)bet);
        // Only one request may be pending at a time, and an empty one is not sent.
        if (round.Phase != RoundPhase.Bet || round.Bets.HasPendingBets || total < 1)
        {
            return;
        }

        // The limit is the smaller of the balance and the int maximum, so a total of 3,000,000,000
        // is refused even with a balance of 5,000,000,000.
        if (total > Math.Min(Host.Get<SessionData>().chipBalance, int.MaxValue))
        {
            Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
            return;
        }

        round.SendBets(unsentBets);
    }

    // ---- result

    /// <param name="roundNumber">The number of a round, which can be written as "#48213".</param>
    private bool AreDiceHidden(string roundNumber) => payout.AreDiceHidden && roundNumber.Trim('#') == $"{round.Number}";

    private IEnumerator<Wait> UncoverDice(int[] faces, bool immediately)
    {
        const double DieIntervalSeconds = 0.2;
        // A negative face stands for a die without a known result and must not be used as an
        // index. Duplicates are kept: for 2, 2, 5, field 2 is lit twice and field 5 once.
        int[] knownFaces = [.. faces.Where(static face => face >= 0)];
        if (round.Dice != null)
        {
            bowl.ShowDice(faces);
        }

        if (immediately)
        {
            Array.ForEach(knownFaces, face => betFields[face].LightUp());
            DarkenOtherFaces(faces, fadeSeconds: 0);
            payout.OnDiceShown();
            yield break;
        }

        // The dice are already in place under the lid. Three dice hop 0.3, 0.5 and 0.7 seconds
        // after this call, and the result follows at 0.9.
        bowl.Open();
        yield return 0.3;

        for (int i = 0; i < faces.Length; i++)
        {
            Vector2 diePosition = bowl.HopDie(i);
            if (faces[i] >= 0)
            {
                FlySparkToBetField(diePosition, betFields[faces[i]]);
            }

            yield return DieIntervalSeconds;
        }

        // ShowRound held this result back, since showing it earlier would reveal the dice.
        resultStrip.Show(round.Results);
        DarkenOtherFaces(faces, BetField.LightUpSeconds);
        payout.OnDiceShown();
        // Repeats until BeginPhase stops the routine or the window is disabled. Distinct lets a
        // face shown by two dice hop only once per second.
        while (true)
        {
            foreach (int face in knownFaces.Distinct())
            {
                betFields[face].PlayHopAnimation();
            }

            yield return 1;
        }
    }

    private void FlySparkToBetField(Vector2 diePosition, BetField field)
    {
        Node spark = Ui.Picture("spark", AroundPointInParent(0, 0, 22), "effects/sparkle");
        spark.AcceptsPointer = false;
        // As a child of this group, a spark still in flight is removed when BeginPhase clears the
        // group. Ignoring the pointer keeps it from catching clicks meant for the faces beneath.
        sparks.Add(spark);
        spark.CanvasPosition = diePosition;
        spark.MoveOnCanvasTo(field.Node.CanvasPosition, BetField.LightUpSeconds).With(Ease.QuadIn).Then(() =>
        {
            spark.Destroy();
            field.LightUp();
        });
    }

    private void DarkenOtherFaces(int[] faces, double fadeSeconds)
    {
        for (int face = 0; face < betFields.Length; face++)
        {
            // Negative entries match no index, so they leave no face bright.
            betFields[face].SetDarkened(!faces.Contains(face), fadeSeconds);
        }
    }
}
