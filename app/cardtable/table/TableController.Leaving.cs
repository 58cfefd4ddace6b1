namespace Korval.CardTable;

/// <summary>Leaving the table: immediately, after the match, or because the server removes the player.</summary>
public abstract partial class TableController
{
    private const double NoticeSeconds = 2;
    private bool isRegisteredToLeave, mustLeave, isLeaving, lacksGold;
    private Routine? noticeTimer;
    private double? nextMatchStartTime; // null while no countdown to a match is running

    /// <summary>Whether the player leaves when the match ends. The arrow on the back button is mirrored meanwhile.</summary>
    public bool regQuit
    {
        get => isRegisteredToLeave;
        set
        {
            isRegisteredToLeave = value;
            mustLeave &= value;
            backArrow.Node.Scale = new(value ? -1 : 1, 1);
        }
    }

    public void HandleNotEnoughGold()
    {
        lacksGold = true; // the table list offers to buy Gold
        if (!kind.CanWatchWithoutGold)
        {
            regQuit = mustLeave = true;
        }
    }

    /// <summary>
    /// Makes the player leave after losing their seat: immediately, or when the match has ended and its results have been shown.
    /// A player who is only moved to another seat stays.
    /// </summary>
    protected void LeaveAfterLosingSeat()
    {
        // If the player only changes seats, the server reports the new seat within this time.
        const double SeatChangeSeconds = 0.1;
        UntilDestroyed.After(SeatChangeSeconds, () =>
        {
            if (Seating.IsWatching)
            {
                regQuit = mustLeave = true;
                if (!isPlaying && UnreadResults.Count == 0)
                {
                    backToTableList();
                }
            }
        });
    }

    /// <summary>Whether the player has already bet Gold on a match that has not begun.</summary>
    protected virtual bool HasPlacedBet => false;

    /// <summary>Whether the player is bound to the running match because they have cards or a bet, and an opponent.</summary>
    protected bool MustFinishMatch => ((isPlaying && HasOwnCards) || HasPlacedBet) && Seating.Players.Count >= 2;

    /// <summary>
    /// Called when the player clicks the back button. If they have to finish a match, the click registers them to leave after it, or
    /// cancels the registration. Otherwise they leave immediately. Cancelling is possible until the results have been shown, unless the
    /// player has to leave.
    /// </summary>
    public void showNoti()
    {
        bool canCancelRegistration = regQuit && !mustLeave && (isPlaying || UnreadResults.Count > 0);
        if (!MustFinishMatch && !canCancelRegistration)
        {
            backToTableList();
            return;
        }

        regQuit = mustLeave || !regQuit;
        Host.Input.BlockPresses(back.Node, looksDisabled: false); // the second click of a double click would cancel the registration
        ShowNotice(regQuit ? "Bạn đã đăng ký rời bàn." : "Bạn đã hủy đăng ký rời bàn.");
        if (regQuit && UnreadResults.Count > 0 && nextMatchStartTime != null && !HasPlacedBet)
        {
            LeaveBeforeMatch(); // the countdown is already running and can end before all results have been shown
        }
    }

    private void ShowNotice(string text)
    {
        noticeText.Text = text;
        if (!notice.Active)
        {
            notice.Active = true;
            notice.Alpha = 0;
            notice.X = -20;
        }

        notice.FadeTo(1, AnimationSeconds.ToastFadeIn);
        notice.MoveXTo(0, AnimationSeconds.ToastFadeIn);
        noticeTimer?.Stop();
        noticeTimer = UntilDestroyed.Run(HideNotice());

        IEnumerator<Wait> HideNotice()
        {
            yield return NoticeSeconds;
            notice.FadeTo(0, AnimationSeconds.ToastFadeOut);
            yield return AnimationSeconds.ToastFadeOut;
            notice.Active = false;
        }
    }

    /// <summary>
    /// Asks the server to let the player leave the table, unless they have to finish a match and have not registered to leave. The table
    /// continues as before until the server grants the request.
    /// </summary>
    public void backToTableList()
    {
        const string MatchBegunMessage = "Ván mới bắt đầu trước khi bạn kịp rời bàn.\n"
            + "Hệ thống sẽ chơi nốt ván này thay bạn, thắng thua vẫn tính vào Gold của bạn.";
        if (isLeaving || (MustFinishMatch && !regQuit))
        {
            return;
        }

        isLeaving = back.Waiting = true;
        int matchNumber = matchCount;
        this.Send(ServerPlace.LeaveRequest, _ =>
        {
            bool hasNewMatchBegun = matchNumber != matchCount && IsInMatch;
            ShowTableList(hasNewMatchBegun ? Table with { LeavingMessage = MatchBegunMessage } : Table);
        }, onFailed: () => OnLeaveRefused(matchNumber));
    }

    /// <summary>
    /// Lets a player who has registered to leave go before the next match begins. If the results are still being shown, the player first
    /// gets time to read them. If the player cancels meanwhile, the rest of the countdown is shown.
    /// </summary>
    protected void LeaveBeforeMatch()
    {
        const double LeaveMarginSeconds = 2;
        if (UnreadResults.Count == 0)
        {
            backToTableList();
            return;
        }

        int matchNumber = matchCount;
        UntilDestroyed.Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.Until(() => !regQuit || UnreadResults.Count == 0 || Host.Now >= nextMatchStartTime - LeaveMarginSeconds);
            if (matchNumber != matchCount)
            {
                yield break;
            }

            if (regQuit)
            {
                backToTableList();
            }
            else if (nextMatchStartTime is { } startTime && Seating.Players.Count >= 2 && !countdown.IsRunning)
            {
                ShowTurn(new(Turn.CountdownSlot, (int)Math.Round(startTime - Host.Now), 0));
            }
        }
    }

    private void OnLeaveRefused(int matchNumber)
    {
        isLeaving = back.Waiting = false;
        regQuit &= matchNumber != matchCount; // a player who has registered during a newer match leaves after that one
        if (LeaveIfNotAtTable())
        {
            return;
        }

        if (states.Count == 0)
        {
            ShowTableList(LocationOutsideRoom); // the table has never been loaded, so the player cannot continue there
        }
        else if (Host.Get<RequestSender>().Socket is { IsConnected: true, LastRefusal: "" })
        {
            requestTableData(); // without a reply, only the table's data show whether the player still has a seat
        }
    }

    // Shows the table list and returns true if the last request was refused because the player is not at a table.
    private bool LeaveIfNotAtTable()
    {
        string reason = Host.Get<RequestSender>().Socket.LastRefusal;
        bool isNotAtTable = reason == "NotInRoom" || reason.Contains("không ở bàn chơi", StringComparison.Ordinal);
        if (isNotAtTable)
        {
            ShowTableList(LocationOutsideRoom);
        }

        return isNotAtTable;
    }

    private void onKickPlayer(IncomingMessage message)
    {
        const int RemovedStatus = 2, MessageOnlyStatus = -1;
        int status = message.ReadByte();
        string text = message.ReadString();
        if (status == RemovedStatus)
        {
            string reason = Table.LeavingMessage.Length > 0 ? Table.LeavingMessage : text; // an earlier message gives the actual reason
            ShowTableList(LocationOutsideRoom with { LeavingMessage = reason });
        }
        else if (status == MessageOnlyStatus)
        {
            Host.Get<AppUtil>().ShowMessage(text);
        }
    }

    /// <summary>
    /// The assumed location of a player who has been removed from the table: in the game, but in none of its rooms. The table list asks
    /// the server for the actual location.
    /// </summary>
    private TableLocation LocationOutsideRoom => Table with { ServerPlacesToEnter = 1 };

    private void ShowTableList(TableLocation location)
    {
        isLeaving = true;
        Host.Get<ICoins>().delCoins();
        Session.table = location with { HasLeftForLackOfGold = lacksGold };
        Host.Scenes.Load(SceneNames.TableList);
    }
}
