using System.Globalization;
using Korval.AccountUi.Frame;
using Korval.AccountUi.Profile;

namespace Korval.AccountUi.Info;

/// <summary>The player with his avatar, which he can change here, beside what he has played in the last days.</summary>
internal sealed class PlayerInfoControl : Component
{
    private const int DefaultDaysBack = 3;

    private SessionData session = null!;
    private (DateOnly From, DateOnly To) period;
    private GameFilter game = GameFilter.All;

    // Its parts, filled in by the look.
    internal Node actionsPanel = null!, account = null!;
    internal Picture avatar = null!;
    internal Label nick = null!, phoneLabel = null!, vipLabel = null!, from = null!, to = null!, gameLabel = null!;
    internal Button changePasswordButton = null!, verifyButton = null!, rechargeButton = null!;
    internal HistoryTable history = null!;
    internal Popup passwordPopup = null!, avatarPopup = null!;
    internal DatePopup datePopup = null!;
    internal GameFilterPopup gamePopup = null!;

    public HistoryQuery Query => new(game.Code, FormatDay(period.From), FormatDay(period.To));

    private static string FormatDay(DateOnly day) => day.ToString(HistoryTable.DayFormat, CultureInfo.InvariantCulture);

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        DateOnly today = DateOnly.FromDateTime(Host.LocalTime.DateTime);
        period = (today.AddDays(-DefaultDaysBack), today);
        session.AvatarChanged.Listen(UntilDestroyed, picture => avatar.Name = picture);
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPlayer());

        ShowPlayer();
        ShowQuery();
        this.RequestProfile(OnProfile);
    }

    private void OnProfile()
    {
        ShowPlayer();
        if (session.phoneNumber.Length > 0)
        {
            this.RequestVipPoints(points => vipLabel.Text = $"Điểm VIP: {points}");
        }
    }

    private void ShowPlayer()
    {
        bool hasPhone = session.phoneNumber.Length > 0;
        nick.Text = session.loginType == "fb" ? session.nickname : AppUtil.TruncateText(session.nickname, 12);
        avatar.Name = session.avatarSprite;
        phoneLabel.Text = hasPhone ? "SĐT: " + session.phoneNumber : "";
        changePasswordButton.Node.Active = session.HasPassword;
        verifyButton.Node.Active = !hasPhone && !session.storeReviewMode;
        rechargeButton.Node.Active = !session.storeReviewMode;
        (float room, int open) = (account.Width, account.Children.Count(static way => way.Active));
        (account.Active, bool both) = (open > 0, open == 2);
        actionsPanel.Active = open > 0 || !session.storeReviewMode; // an empty window says nothing
        foreach (Node way in account.Children)
        {
            way.Width = both ? (room - 14) / 2 : room;
            (way.Get<Label>("label").FontSize, way.Get<Label>("label").MaxWidth) = (both ? 20 : 24, way.Width - 42);
        }
    }

    public void VerifyPhone() => Host.Get<ILogin>().DoAuthen(this, verifyButton);
    public void OpenRecharge() => Node.Get<AccountFrame>().ReplaceWith(() => Host.Get<ScreenOpener>().Open(Door.Recharge));

    // ---- the avatar

    public void OpenAvatarPopup()
    {
        if (session.loginType != "fb") // there he has a picture of his own
        {
            avatarPopup.Open();
        }
    }

    /// <summary>Every screen that shows the player follows. The server is not told.</summary>
    public void SelectAvatar(int index)
    {
        avatarPopup.Close();
        session.avatarSprite = Avatars.GetPictureName(index);
    }

    // ---- the history

    public void OpenFirstDayPopup() => datePopup.Open(day => SetPeriod((day, period.To)));
    public void OpenLastDayPopup() => datePopup.Open(day => SetPeriod((period.From, day)));
    public void OpenGamePopup() => gamePopup.Open(game, DoGameSelect);

    private void SetPeriod((DateOnly, DateOnly) newPeriod)
    {
        period = newPeriod;
        ShowQuery();
    }

    private void DoGameSelect(GameFilter chosen)
    {
        game = chosen;
        ShowQuery();
        history.Search();
    }

    private void ShowQuery()
    {
        from.Text = FormatDay(period.From);
        to.Text = FormatDay(period.To);
        gameLabel.Text = game.Title;
    }
}
