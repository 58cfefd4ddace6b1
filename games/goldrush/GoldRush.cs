/*
 * Runs the stone game from the first countdown to the closing of the window. A tap or the
 * automatic picker reaches PickStone, which starts OpenStone; that routine asks the server for the
 * Gold, turns the stone over, and either ends the game or lets the next pick happen. Button_ShowUp
 * instead opens everything with one request. The phase field ties these paths together: picks are
 * accepted only in Choosing, Opening covers the time until an answer has been handled, and Ended
 * is final. BonusRound supplies the bet and collects the win amount.
 */
using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.GoldRush;

/// <summary>
/// A bonus game in which the player turns over stones, each of which pays Gold. The game ends with the first stone that holds no
/// more than the bet times <see cref="BonusRound.BonusSize"/>. If the player does not pick a stone in time, the stones are
/// picked automatically, one after the other.
/// </summary>
internal sealed class GoldRush : Component
{
    private const float Width = 1500, Height = 860;
    private const int StoneCount = 30, StonesInRow = 10;
    private const int SecondsToAutoPick = 15, SecondsToClose = 7, MaxRefusals = 2;
    /// <summary>
    /// The delay comes before the 15 second countdown appears. After that an automatic pick is
    /// tried every 6 seconds, and the 2 seconds for which a stone is shown include turning it over.
    /// </summary>
    private const double CountdownDelaySeconds = 3, AutoPickIntervalSeconds = 6, AutoPickShownSeconds = 2;

    private readonly BonusRound round;
    private readonly Stone[] stones = new Stone[StoneCount];

    // Parts of the window, assigned in MakeNode.
    private Node glint = null!;
    private CountdownClock clock = null!;
    private Miner miner = null!;
    private CountUp winAmountCounter = null!;
    private Button revealAllButton = null!;
    private LargeStone largeStone = null!;
    private EndPanel endPanel = null!;

    /// <summary>
    /// The running countdown or automatic picker. It is replaced only after StopAutoPick has ended
    /// the previous one, so two pickers do not run side by side.
    /// </summary>
    private Routine autoPickRoutine = null!;
    private Phase phase;
    /// <summary>
    /// Refusals in a row. A stone that opens sets it back to 0, so refusal, success, refusal leaves
    /// it at 1 and the game stays open.
    /// </summary>
    private int refusalCount;

    private GoldRush(BonusRound round) => this.round = round;

    private enum Phase { Choosing, Opening, Ended }

    // ---- creation

    public static Node MakeNode(BonusRound round)
    {
        // Created first because the nodes below take its methods as handlers and store themselves
        // in its fields.
        GoldRush game = new(round);
        Surface winAmountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
        Node window = new("window", OnCanvas(103, 60, Width, Height),
            new DrawingView(new Surface(Palette.Night, 34) { Shadow = (20, 22, 0.7f) }),
            new Picture("gold-rush/panel"),
            new InputBlocker { Clicked = game.CloseReveal },
            Ui.Picture("times", AroundPointInParent(306, 146, 62), "gold-rush/multiplier", null,
                Ui.Text("number", Centre(77, 75, 50).InParent, $"{round.BonusSize}",
                    new(round.BonusSize < 100 ? 40 : 26, FontWeight.ExtraBold, SkiaSharp.SKColors.White))),
            Ui.Text("enough", Left(384, 138).InParent, $"Thẻ trên {game.MaxLastStoneGold:N0}", new(21, FontWeight.ExtraBold, Palette.Gold2)),
            Ui.Text("goes on", Left(384, 167).InParent, "thì được chọn tiếp", TextStyles.Secondary.WithFill(Palette.Cream)),
            CountdownClock.MakeNode(InParent(600, 112, 652, 68), 21).Hidden().AssignTo(out game.clock),
            Ui.Group("stones", FillParent, [.. Enumerable.Range(0, StoneCount).Select(game.MakeStone)]),
            Ui.Picture("glint", AroundPointInParent(0, 0, 16), "effects/sparkle").WithAlpha(0).AssignTo(out game.glint),
            Miner.MakeNode(out game.miner),
            Ui.Surface("sum", InParent(630, 642, 456, 92), winAmountBackground,
                Ui.Text("label", Left(38, 54).InParent, "Đã đào", new(22, FontWeight.Bold, Palette.SoftBlue)),
                Ui.Text("gold", Right(424, 64, 290).InParent, "0", new(50, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = 0.5 }).AssignTo(out game.winAmountCounter)),
            Ui.Button("all", InParent(1110, 652, 232, 66), "Mở hết", clicked: game.Button_ShowUp).AssignTo(out game.revealAllButton),
            EndPanel.MakeNode(Width, Height, game.Close, out game.endPanel),
            LargeStone.MakeNode(game.CloseReveal, out game.largeStone),
            Ui.TitlePlaque("Đào vàng", Width, 32, -35));
        return Ui.Dialog(GoldRushGame.Key, window, scrimOpacity: 0.8f).With(game);
    }

    /// <summary>
    /// Ten stones to a row: stone 13 is in column 3, row 1, so it lies at x 567, y 392.
    /// </summary>
    private Node MakeStone(int index) =>
        Stone.MakeNode("stone" + index, 201 + 122 * (index % StonesInRow), 272 + 120 * (index / StonesInRow), OnCardTapped)
            .AssignTo(out stones[index]);

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        this.SendAndWait(new("XBOX.GET_INFO"));
        autoPickRoutine = UntilDisabled.Run(PickCountdown());
        UntilDisabled.Every(0.9, ShowGlint);
    }

    /// <summary>The game ends with the first stone that does not hold more Gold than this.</summary>
    private long MaxLastStoneGold => (long)round.Bet * round.BonusSize;

    /// <summary>
    /// Null means that all stones are open; OpenStone also uses it as the test for that.
    /// </summary>
    private Stone? FindRandomClosedStone()
    {
        Stone[] closedStones = Array.FindAll(stones, static stone => stone.IsClosed);
        return closedStones.Length > 0 ? closedStones[Host.Random.Next(closedStones.Length)] : null;
    }

    private void ShowGlint()
    {
        if (FindRandomClosedStone() is { } stone)
        {
            glint.CanvasPosition = stone.Node.CanvasPosition + new Vector2(-30, 30);
            glint.Animate("glint", 0, 1, 0.6, progress =>
            {
                // Half a sine wave: the glint is invisible at the start and the end and brightest
                // in the middle, while its zoom grows from 0.4 to 1.4.
                glint.Alpha = MathF.Sin(progress * MathF.PI);
                glint.Zoom = 0.4f + progress;
            }).With(Ease.Linear);
        }
    }

    // ---- automatic picks

    private IEnumerator<Wait> PickCountdown()
    {
        yield return CountdownDelaySeconds;
        clock.Node.Active = true;
        clock.Node.Zoom = 0;
        clock.Node.ZoomTo(1, 0.3).With(Ease.BackOut);
        for (int remainingSeconds = SecondsToAutoPick; remainingSeconds > 0; remainingSeconds--)
        {
            clock.ShowCountdown($"Hệ thống tự động chọn thẻ bài ngẫu nhiên : {remainingSeconds} s", remainingSeconds, SecondsToAutoPick);
            yield return this.WaitForVisibleSeconds(1);
        }

        // The loop has no exit of its own; StopAutoPick ends it from outside, as does disabling
        // the window.
        while (true)
        {
            // PickStone does nothing while another stone is still being opened, so a slow reply
            // costs one interval and the next round tries again.
            PickStone(FindRandomClosedStone(), byPlayer: false);
            for (int remainingSeconds = (int)AutoPickIntervalSeconds; remainingSeconds > 0; remainingSeconds--)
            {
                clock.ShowCountdown("Đang tự động chọn bài ....", remainingSeconds, AutoPickIntervalSeconds);
                yield return this.WaitForVisibleSeconds(1);
            }
        }
    }

    private void StopAutoPick()
    {
        autoPickRoutine.Stop();
        clock.Node.Active = false;
    }

    // ---- player actions

    private void OnCardTapped(Stone stone)
    {
        if (phase == Phase.Choosing)
        {
            StopAutoPick(); // there is no time limit after the player's first pick
            PickStone(stone, byPlayer: true);
        }
    }

    private void Button_ShowUp()
    {
        if (phase != Phase.Choosing)
        {
            return;
        }

        // Set before the request goes out, so that taps are ignored while the reply is on its way.
        phase = Phase.Opening;
        StopAutoPick();
        this.SendAndWait(
            new OutgoingRequest("XBOX.SHOWUP").WriteInt(round.BonusSize).WriteInt(round.Bet).WriteBool(round.IsTrial),
            reply =>
            {
                // The reply replaces the win amount, whereas OpenStone adds the Gold of a single
                // stone to it.
                round.WinAmount = reply.ReadInt();
                FinishGame();
            },
            onRefused: () =>
            {
                // The old countdown was stopped before the request, so a new one starts from the
                // beginning, with its initial delay.
                autoPickRoutine = UntilDisabled.Run(PickCountdown());
                OnRefused();
            },
            pressedControl: revealAllButton);
    }

    private void PickStone(Stone? stone, bool byPlayer)
    {
        if (phase == Phase.Choosing && stone != null)
        {
            // A player's stone can still be enlarged from the previous pick, so it goes back
            // before the next one is lifted.
            largeStone.PutBack();
            phase = Phase.Opening;
            // Nothing in this class makes the button usable again, so opening all stones is
            // offered only before the first pick.
            revealAllButton.Usable = false;
            // Runs as a routine of its own, so StopAutoPick can end the picker without cutting off
            // the stone that it has just picked.
            UntilDisabled.Run(OpenStone(stone, byPlayer));
        }
    }

    // After one refusal the player can try another stone. After two refusals in a row the game closes, so that the player is not stuck.
    private void OnRefused()
    {
        phase = Phase.Choosing;
        refusalCount++;
        if (refusalCount >= MaxRefusals)
        {
            Close();
        }
    }

    private IEnumerator<Wait> OpenStone(Stone stone, bool byPlayer)
    {
        using Routine balanceDelay = this.DelayBalance();
        // Stays null if the server refuses, which keeps a refusal apart from a stone that holds 0
        // Gold.
        int? replyGold = null;
        largeStone.Lift(stone);
        OutgoingRequest request = new OutgoingRequest("XBOX.START")
            .WriteInt(round.Bet).WriteString(GoldRushGame.Key).WriteInt(round.BonusSize).WriteBool(round.IsTrial);
        yield return this.SendAndWait(request, reply => replyGold = reply.ReadInt());
        if (replyGold is not { } gold)
        {
            largeStone.PutBack();
            OnRefused();
            yield break;
        }

        refusalCount = 0;
        round.WinAmount += gold;
        // The limit itself still ends the game: with a bet of 1,000 and a size of 50, 50,000 ends
        // it and 50,001 goes on.
        bool endsGame = gold <= MaxLastStoneGold;
        if (endsGame)
        {
            // Comes before the stone turns, so the picker stops at once. The closing countdown
            // also starts here and is already running when the end panel appears.
            EndGame();
        }

        stone.SetGold(gold);
        yield return UntilDisabled.Run(largeStone.TurnOver(gold, round.BonusSize, endsGame));
        // The balance is held back until the stone has turned, so that it does not give the amount
        // away. On a refusal, the using declaration ends the delay.
        balanceDelay.Stop();
        if (endsGame)
        {
            endPanel.Show(round.WinAmount, gold);
            yield break;
        }

        winAmountCounter.Show(round.WinAmount);
        miner.AddNugget();
        // From here the player can pick again while this routine is still waiting below.
        phase = Phase.Choosing;
        if (byPlayer && FindRandomClosedStone() != null)
        {
            clock.ShowText("Mời bạn chọn tiếp"); // no countdown, because there is no time limit after the player's first pick
            clock.Node.Active = true;
            clock.Node.ZoomTo(1, 0.2); // the player may have picked a stone before the clock had reached its full size
        }

        // A stone that the player picked stays enlarged until a click or the next pick. An
        // automatic pick, or the last stone, goes back by itself.
        if (!byPlayer || FindRandomClosedStone() == null)
        {
            yield return AutoPickShownSeconds - LargeStone.TurnOverSeconds;
            // The player may have lifted another stone during the wait, and that one must stay up.
            if (largeStone.LiftedStone == stone)
            {
                CloseReveal();
            }
        }

        if (FindRandomClosedStone() == null)
        {
            FinishGame();
        }
    }

    /// <summary>Moves the enlarged stone back to its position among the others.</summary>
    private void CloseReveal()
    {
        // A click must not put the stone back while its request or its turning is under way.
        if (phase == Phase.Choosing)
        {
            largeStone.PutBack();
        }
    }

    // ---- end of the game

    // Called when all stones are open, whether the player has opened them one by one or all at once.
    private void FinishGame()
    {
        EndGame();
        endPanel.Show(round.WinAmount, lastStoneGold: null);
    }

    /// <summary>
    /// Separate from FinishGame because a stone that ends the game must still turn over before the
    /// end panel covers it.
    /// </summary>
    private void EndGame()
    {
        phase = Phase.Ended;
        StopAutoPick();
        UntilDisabled.Run(CloseCountdown());
    }

    private IEnumerator<Wait> CloseCountdown()
    {
        for (int remainingSeconds = SecondsToClose; remainingSeconds > 0; remainingSeconds--)
        {
            endPanel.Clock.ShowCountdown($"Kết thúc chọn bài Sau : {remainingSeconds} s", remainingSeconds, SecondsToClose);
            yield return this.WaitForVisibleSeconds(1);
        }

        // Reached after showing 7 down to 1, unless a click on the end panel has closed the window
        // earlier.
        Close();
    }

    private void Close() => Node.Get<Popup>().Close();
}
