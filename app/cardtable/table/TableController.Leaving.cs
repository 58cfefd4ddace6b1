namespace Korval.CardTable;

/// <summary>The ways from a table: at once, when the match ends, or because the server says so.</summary>
public abstract partial class TableController
{
    private const double NoticeSeconds = 2;
    private bool isRegisteredToLeave, mustLeave, isLeaving, lacksGold;
    private Routine? noticeTimer;
    private double? nextMatchStartTime; // the next one, while its seconds run

    /// <summary>The player goes when the match ends; the arrow of the way back is turned round meanwhile.</summary>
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
        lacksGold = true; // the list makes him an offer
        if (!kind.CanWatchWithoutGold)
        {
            regQuit = mustLeave = true;
        }
    }

    /// <summary>
    /// The player has lost his seat, and nothing more to wait for: he goes when all that runs has ended, or at once. Who is only
    /// moved to another seat hears of that in the same moment, and stays.
    /// </summary>
    protected void LeaveAfterLosingSeat()
    {
        const double Together = 0.1;
        UntilDestroyed.After(Together, () =>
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

    /// <summary>His Gold lies on the table before a match begins.</summary>
    protected virtual bool HasStaked => false;

    /// <summary>Whoever holds cards against others stays until the match is over.</summary>
    protected bool MustFinishMatch => ((isPlaying && HoldsCards) || HasStaked) && Seating.Players.Count >= 2;

    /// <summary>
    /// The way back: leaves at once, or signs the player up to leave and off again. He can still think better of it when his
    /// last card is played and the results are shown, unless he has to go.
    /// </summary>
    public void showNoti()
    {
        if (!MustFinishMatch && !(regQuit && !mustLeave && (isPlaying || UnreadResults.Count > 0)))
        {
            backToTableList();
            return;
        }

        regQuit = mustLeave || !regQuit;
        Host.Input.BlockPresses(back.Node, looksDisabled: false); // a double press does not take back what it has just said
        ShowNotice(regQuit ? "Bạn đã đăng ký rời bàn." : "Bạn đã hủy đăng ký rời bàn.");
        if (regQuit && UnreadResults.Count > 0 && nextMatchStartTime != null && !HasStaked)
        {
            LeaveBeforeMatch(); // its seconds run already, and can be over before all is shown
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

        notice.FadeTo(1, AnimationSeconds.ToastIn);
        notice.MoveXTo(0, AnimationSeconds.ToastIn);
        noticeTimer?.Stop();
        noticeTimer = UntilDestroyed.Run(HideNotice());

        IEnumerator<Wait> HideNotice()
        {
            yield return NoticeSeconds;
            notice.FadeTo(0, AnimationSeconds.ToastOut);
            yield return AnimationSeconds.ToastOut;
            notice.Active = false;
        }
    }

    /// <summary>Asks to leave, unless a match binds the player who has not signed up. Until it is granted the table lives on.</summary>
    public void backToTableList()
    {
        if (isLeaving || (MustFinishMatch && !regQuit))
        {
            return;
        }

        isLeaving = back.Waiting = true;
        int match = matchCount;
        this.Send(ServerPlace.LeaveRequest, _ => ShowTableList(match == matchCount || !IsInMatch ? Table : Table with
        {
            LeavingMessage = "Ván mới bắt đầu trước khi bạn kịp rời bàn.\nHệ thống sẽ chơi nốt ván này thay bạn, thắng thua vẫn tính vào Gold của bạn.",
        }), onFailed: () => OnLeaveRefused(match));
    }

    /// <summary>
    /// The last moment for who has signed up. The seconds can be told together with the results: those he still reads, and
    /// sees the others if he thinks better of it meanwhile.
    /// </summary>
    protected void LeaveBeforeMatch()
    {
        const double InTime = 2;
        if (UnreadResults.Count == 0)
        {
            backToTableList();
            return;
        }

        int match = matchCount;
        UntilDestroyed.Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.Until(() => !regQuit || UnreadResults.Count == 0 || Host.Now >= nextMatchStartTime - InTime);
            if (match != matchCount)
            {
                yield break;
            }

            if (regQuit)
            {
                backToTableList();
            }
            else if (nextMatchStartTime is { } begins && Seating.Players.Count >= 2 && !countdown.IsRunning)
            {
                ShowTurn(new(-2, (int)Math.Round(begins - Host.Now), 0));
            }
        }
    }

    private void OnLeaveRefused(int matchNumber)
    {
        isLeaving = back.Waiting = false;
        regQuit &= matchNumber != matchCount; // who has signed up in the next match leaves after that one
        if (LeaveIfNotAtTable())
        {
            return;
        }

        if (states.Count == 0)
        {
            ShowTableList(LocationOutsideRoom); // there is no table that he could go on with
        }
        else if (Host.Get<RequestSender>().Socket is { IsConnected: true, LastRefusal: "" })
        {
            requestTableData(); // no answer at all: the server knows whether he still sits here
        }
    }

    // The server says that the player is at no table: then this one is a ghost.
    private bool LeaveIfNotAtTable()
    {
        string reason = Host.Get<RequestSender>().Socket.LastRefusal;
        bool isOut = reason == "NotInRoom" || reason.Contains("không ở bàn chơi", StringComparison.Ordinal);
        if (isOut)
        {
            ShowTableList(LocationOutsideRoom);
        }

        return isOut;
    }

    private void onKickPlayer(IncomingMessage message)
    {
        int status = message.ReadByte();
        string text = message.ReadString();
        if (status == 2)
        {
            ShowTableList(LocationOutsideRoom with { LeavingMessage = Table.LeavingMessage.Length > 0 ? Table.LeavingMessage : text }); // the first word says why
        }
        else if (status == -1)
        {
            Host.Get<AppUtil>().ShowMessage(text);
        }
    }

    /// <summary>Who has not left by himself stands before the room with the tables, unless the server tells the list otherwise.</summary>
    private TableLocation LocationOutsideRoom => Table with { PlacesToEnter = 1 };

    private void ShowTableList(TableLocation location)
    {
        isLeaving = true;
        Host.Get<ICoins>().delCoins();
        Session.table = location with { LeftForLackOfGold = lacksGold };
        Host.Scenes.Load(SceneNames.TableList);
    }
}
