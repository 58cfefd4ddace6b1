namespace Korval.CardTable;

/// <summary>Whether the player wants or has to leave the table, and the way back to the table list.</summary>
/// <param name="arrow">The arrow on the back button.</param>
public sealed class TableExit(Match match, Button backButton, Node arrow, SlidingNotice notice) : Component
{
    private enum Wish { Stay, LeaveAfterMatch, MustLeaveAfterMatch }

    private Wish wish;
    private bool isLeaving; // whether the request to leave is pending or granted
    private bool lacksGold;

    /// <inheritdoc cref="TableController.IsInMatch"/>
    public required Func<bool> IsInMatch { get; init; }

    /// <inheritdoc cref="TableController.MustFinishMatch"/>
    public required Func<bool> MustFinishMatch { get; init; }

    /// <summary>Called if the server has not let the player leave, although they are still at the table.</summary>
    public required Action Refused { get; init; }

    /// <summary>Called if the player has cancelled leaving while the countdown to the next match was hidden.</summary>
    public required Action StaysForNextMatch { get; init; }

    /// <summary>Whether the player leaves when the match ends. The arrow is mirrored meanwhile.</summary>
    internal bool IsRegistered => wish != Wish.Stay;

    /// <summary>Whether a click on the back button cancels leaving. This is possible until the results have been read.</summary>
    private bool CanCancel => wish == Wish.LeaveAfterMatch && (match.IsPlaying || match.UnreadResults.Count > 0);

    private TableLocation Table => Host.Get<SessionData>().table!;

    // ---- leaving after the match

    /// <summary>Lets the player leave now, or toggles leaving after a match they must finish.</summary>
    /// <param name="hasPlacedBet">Whether the player has already bet on the next match.</param>
    internal void LeaveOrToggleRegistration(bool hasPlacedBet)
    {
        if (!MustFinishMatch() && !CanCancel)
        {
            Leave();
            return;
        }

        bool isCancelling = wish == Wish.LeaveAfterMatch;
        if (wish != Wish.MustLeaveAfterMatch)
        {
            SetWish(isCancelling ? Wish.Stay : Wish.LeaveAfterMatch);
        }

        Host.Input.BlockPresses(backButton.Node, looksDisabled: false); // the second click of a double click would cancel the registration
        notice.Show(isCancelling ? "Bạn đã hủy đăng ký rời bàn." : "Bạn đã đăng ký rời bàn.");
        if (!isCancelling && !hasPlacedBet && match is { UnreadResults.Count: > 0, NextStartTime: not null })
        {
            LeaveBeforeMatch(); // the countdown is already running and can end before all results have been read
        }
    }

    /// <summary>Makes a player leave who has lost their seat: now, or when the results of the match have been read.</summary>
    public void LeaveAfterLosingSeat()
    {
        SetWish(Wish.MustLeaveAfterMatch);
        if (!match.IsPlaying && match.UnreadResults.Count == 0)
        {
            Leave();
        }
    }

    /// <summary>Called when the player cannot pay for the next match. The table list then offers to buy Gold.</summary>
    internal void OnNotEnoughGold(bool canStay)
    {
        lacksGold = true;
        if (!canStay)
        {
            SetWish(Wish.MustLeaveAfterMatch);
        }
    }

    private void SetWish(Wish newWish)
    {
        wish = newWish;
        arrow.Scale = new(IsRegistered ? -1 : 1, 1);
    }

    /// <summary>Lets a player who has registered to leave go before the next match, but gives them time to read the results.</summary>
    public void LeaveBeforeMatch()
    {
        const double LeaveMarginSeconds = 2;
        if (match.UnreadResults.Count == 0)
        {
            Leave();
            return;
        }

        int matchNumber = match.Number;
        UntilDestroyed.Run(LeaveAfterReading());

        IEnumerator<Wait> LeaveAfterReading()
        {
            yield return Wait.Until(() =>
                !IsRegistered || match.UnreadResults.Count == 0 || Host.Now >= match.NextStartTime - LeaveMarginSeconds);
            if (matchNumber != match.Number)
            {
                yield break;
            }

            if (IsRegistered)
            {
                Leave();
            }
            else
            {
                StaysForNextMatch();
            }
        }
    }

    // ---- leaving

    /// <summary>
    /// Asks the server to let the player leave, unless they must finish a match and have not registered to leave. The table continues as
    /// before until the server grants the request.
    /// </summary>
    internal void Leave()
    {
        const string MatchBegunMessage = "Ván mới bắt đầu trước khi bạn kịp rời bàn.\n"
            + "Hệ thống sẽ chơi nốt ván này thay bạn, thắng thua vẫn tính vào Gold của bạn.";
        if (isLeaving || (!IsRegistered && MustFinishMatch()))
        {
            return;
        }

        isLeaving = true;
        backButton.Waiting = true;
        int matchNumber = match.Number;
        this.Send(ServerPlace.LeaveRequest, _ =>
        {
            bool hasNewMatchBegun = matchNumber != match.Number && IsInMatch();
            ShowTableList(hasNewMatchBegun ? Table with { LeavingMessage = MatchBegunMessage } : Table);
        }, onFailed: () =>
        {
            isLeaving = false;
            backButton.Waiting = false;
            if (matchNumber == match.Number) // a player who has registered during a newer match leaves after that one
            {
                SetWish(Wish.Stay);
            }

            if (!LeaveIfNotAtTable())
            {
                Refused();
            }
        });
    }

    /// <summary>Called when a match begins. The player may have to finish it, and needs the button to register to leave.</summary>
    internal void OnMatchBegun() => backButton.Waiting = false;

    /// <summary>Shows the table list and returns true if the last request was refused because the player is not at a table.</summary>
    internal bool LeaveIfNotAtTable()
    {
        string reason = Host.Get<RequestSender>().Socket.LastRefusal;
        bool isNotAtTable = reason == "NotInRoom" || reason.Contains("không ở bàn chơi", StringComparison.Ordinal);
        if (isNotAtTable)
        {
            LeaveWithoutRequest();
        }

        return isNotAtTable;
    }

    /// <summary>Shows the table list because the player has no place at the table any more. It asks the server where they are.</summary>
    /// <param name="message">The reason for the player, unless an earlier message gives the actual one.</param>
    internal void LeaveWithoutRequest(string message = "")
    {
        string reason = Table.LeavingMessage.Length > 0 ? Table.LeavingMessage : message;
        ShowTableList(Table with { ServerPlacesToEnter = 1, LeavingMessage = reason });
    }

    private void ShowTableList(TableLocation location)
    {
        isLeaving = true;
        Host.Get<ICoins>().delCoins();
        Host.Get<SessionData>().table = location with { HasLeftForLackOfGold = lacksGold };
        Host.Scenes.Load(SceneNames.TableList);
    }
}
