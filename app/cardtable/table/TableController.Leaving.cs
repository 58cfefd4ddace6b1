namespace Korval.CardTable;

/// <summary>The ways from a table: at once, when the match ends, or because the server says so.</summary>
public abstract partial class TableController
{
    private const double NoticeStays = 2;
    private bool registered, hasToLeave, isLeaving, lacksGold;
    private Routine? noticeTimer;
    private double? matchBegins; // the next one, while its seconds run

    /// <summary>The player goes when the match ends; the arrow of the way back is turned round meanwhile.</summary>
    public bool regQuit
    {
        get => registered;
        set
        {
            registered = value;
            hasToLeave &= value;
            wayBack.Node.Scale = new(value ? -1 : 1, 1);
        }
    }

    public void LackGold()
    {
        lacksGold = true; // the list makes him an offer
        if (!kind.LetsThePoorWatch)
        {
            regQuit = hasToLeave = true;
        }
    }

    /// <summary>
    /// The player has lost his seat, and nothing more to wait for: he goes when all that runs has ended, or at once. Who is only
    /// moved to another seat hears of that in the same moment, and stays.
    /// </summary>
    protected void LeaveWithSeat()
    {
        const double Together = 0.1;
        UntilDestroyed.After(Together, () =>
        {
            if (Seating.Watching)
            {
                regQuit = hasToLeave = true;
                if (!isPlaying && Unread.Count == 0)
                {
                    backToTableList();
                }
            }
        });
    }

    /// <summary>His Gold lies on the table before a match begins.</summary>
    protected virtual bool HasStaked => false;

    /// <summary>Whoever holds cards against others stays until the match is over.</summary>
    protected bool IsBound => ((isPlaying && HoldsCards) || HasStaked) && Seating.Players.Count >= 2;

    /// <summary>
    /// The way back: leaves at once, or signs the player up to leave and off again. He can still think better of it when his
    /// last card is played and the results are shown, unless he has to go.
    /// </summary>
    public void showNoti()
    {
        if (!IsBound && !(regQuit && !hasToLeave && (isPlaying || Unread.Count > 0)))
        {
            backToTableList();
            return;
        }

        regQuit = hasToLeave || !regQuit;
        Host.Input.HoldOff(back.Node, pale: false); // a double press does not take back what it has just said
        ShowNotice(regQuit ? "Bạn đã đăng ký rời bàn." : "Bạn đã hủy đăng ký rời bàn.");
        if (regQuit && Unread.Count > 0 && matchBegins != null && !HasStaked)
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

        notice.FadeTo(1, Motion.ToastIn);
        notice.MoveXTo(0, Motion.ToastIn);
        noticeTimer?.Stop();
        noticeTimer = UntilDestroyed.Run(HideNotice());

        IEnumerator<Wait> HideNotice()
        {
            yield return NoticeStays;
            notice.FadeTo(0, Motion.ToastOut);
            yield return Motion.ToastOut;
            notice.Active = false;
        }
    }

    /// <summary>Asks to leave, unless a match binds the player who has not signed up. Until it is granted the table lives on.</summary>
    public void backToTableList()
    {
        if (isLeaving || (IsBound && !regQuit))
        {
            return;
        }

        isLeaving = back.Waiting = true;
        int match = matches;
        this.Send(ServerPlace.WayOut, _ => ShowTableList(match == matches || !IsInMatch ? Place : Place with
        {
            Farewell = "Ván mới bắt đầu trước khi bạn kịp rời bàn.\nHệ thống sẽ chơi nốt ván này thay bạn, thắng thua vẫn tính vào Gold của bạn.",
        }), lost: () => OnLeaveRefused(match));
    }

    /// <summary>
    /// The last moment for who has signed up. The seconds can be told together with the results: those he still reads, and
    /// sees the others if he thinks better of it meanwhile.
    /// </summary>
    protected void LeaveBeforeMatch()
    {
        const double InTime = 2;
        if (Unread.Count == 0)
        {
            backToTableList();
            return;
        }

        int match = matches;
        UntilDestroyed.Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.Until(() => !regQuit || Unread.Count == 0 || Host.Now >= matchBegins - InTime);
            if (match != matches)
            {
                yield break;
            }

            if (regQuit)
            {
                backToTableList();
            }
            else if (matchBegins is { } begins && Seating.Players.Count >= 2 && !countdown.Runs)
            {
                ShowTurn(new(-2, (int)Math.Round(begins - Host.Now), 0));
            }
        }
    }

    private void OnLeaveRefused(int match)
    {
        isLeaving = back.Waiting = false;
        regQuit &= match != matches; // who has signed up in the next match leaves after that one
        if (LeaveIfPutOut())
        {
            return;
        }

        if (states.Count == 0)
        {
            ShowTableList(Outside); // there is no table that he could go on with
        }
        else if (Host.Get<RequestSender>().Socket is { IsConnected: true, LastRefusal: "" })
        {
            requestTableData(); // no answer at all: the server knows whether he still sits here
        }
    }

    // The server says that the player is at no table: then this one is a ghost.
    private bool LeaveIfPutOut()
    {
        string reason = Host.Get<RequestSender>().Socket.LastRefusal;
        bool isOut = reason == "NotInRoom" || reason.Contains("không ở bàn chơi", StringComparison.Ordinal);
        if (isOut)
        {
            ShowTableList(Outside);
        }

        return isOut;
    }

    private void onKickPlayer(IncomingMessage message)
    {
        int status = message.ReadByte();
        string text = message.ReadString();
        if (status == 2)
        {
            ShowTableList(Outside with { Farewell = Place.Farewell.Length > 0 ? Place.Farewell : text }); // the first word says why
        }
        else if (status == -1)
        {
            Host.Get<AppUtil>().ShowMessage(text);
        }
    }

    /// <summary>Who has not left by himself stands before the room with the tables, unless the server tells the list otherwise.</summary>
    private TablePlace Outside => Place with { PlacesAhead = 1 };

    private void ShowTableList(TablePlace place)
    {
        isLeaving = true;
        Host.Get<ICoins>().delCoins();
        Session.table = place with { LackedGold = lacksGold };
        Host.Scenes.Load(SceneNames.TableList);
    }
}
