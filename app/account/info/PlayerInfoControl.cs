using System.Globalization;
using Korval.AccountUi.Frame;
using Korval.AccountUi.Profile;

namespace Korval.AccountUi.Info;

/// <summary>The screen on which players can change their avatar. It also shows their matches of the last days.</summary>
internal sealed class PlayerInfoControl : Component
{
    private const int DefaultHistoryDays = 3;

    private SessionData session = null!;
    private (DateOnly From, DateOnly To) historyPeriod;
    private GameFilter game = GameFilter.All;

    // Set by PlayerInfoLook.
    internal Node actionsPanel = null!, accountButtons = null!;
    internal Picture avatar = null!;
    internal Label nick = null!, phoneLabel = null!, vipLabel = null!, firstDayLabel = null!, lastDayLabel = null!, gameLabel = null!;
    internal Button changePasswordButton = null!, verifyButton = null!, rechargeButton = null!;
    internal MatchHistoryTable history = null!;
    internal Popup passwordPopup = null!, avatarPopup = null!;
    internal DatePopup datePopup = null!;
    internal GameFilterPopup gameFilterPopup = null!;

    public MatchHistoryQuery Query => new(game.Code, FormatDay(historyPeriod.From), FormatDay(historyPeriod.To));

    private static string FormatDay(DateOnly day) => day.ToString(MatchHistoryTable.DayFormat, CultureInfo.InvariantCulture);

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        DateOnly today = DateOnly.FromDateTime(Host.LocalTime.DateTime);
        historyPeriod = (today.AddDays(-DefaultHistoryDays), today);
        session.AvatarChanged.Listen(UntilDestroyed, picture => avatar.Name = picture);
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPlayer());

        ShowPlayer();
        ShowHistoryFilters();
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
        float availableWidth = accountButtons.Width;
        int buttonCount = accountButtons.Children.Count(static button => button.Active);
        bool hasBothButtons = buttonCount == 2;
        accountButtons.Active = buttonCount > 0;
        actionsPanel.Active = buttonCount > 0 || !session.storeReviewMode; // hides the panel if it has no buttons
        foreach (Node button in accountButtons.Children)
        {
            button.Width = hasBothButtons ? (availableWidth - 14) / 2 : availableWidth;
            Label label = button.Get<Label>("label");
            label.FontSize = hasBothButtons ? 20 : 24;
            label.MaxWidth = button.Width - 42;
        }
    }

    public void VerifyPhone() => Host.Get<ILogin>().DoAuthen(this, verifyButton);
    public void OpenRecharge() => Node.Get<AccountFrame>().ReplaceWith(() => Host.Get<ScreenOpener>().Open(Door.Recharge));

    // ---- avatar

    public void OpenAvatarPopup()
    {
        if (session.loginType != "fb") // players who log in with a social network keep the avatar of that network
        {
            avatarPopup.Open();
        }
    }

    /// <summary>Changes the avatar on all screens of this client. The server is not informed.</summary>
    public void SelectAvatar(int index)
    {
        avatarPopup.Close();
        session.avatarSprite = Avatars.GetPictureName(index);
    }

    // ---- match history

    public void OpenFirstDayPopup() => datePopup.Open(day => SetHistoryPeriod((day, historyPeriod.To)));
    public void OpenLastDayPopup() => datePopup.Open(day => SetHistoryPeriod((historyPeriod.From, day)));
    public void OpenGameFilterPopup() => gameFilterPopup.Open(game, DoGameSelect);

    private void SetHistoryPeriod((DateOnly, DateOnly) newPeriod)
    {
        historyPeriod = newPeriod;
        ShowHistoryFilters();
    }

    private void DoGameSelect(GameFilter selectedGame)
    {
        game = selectedGame;
        ShowHistoryFilters();
        history.Search();
    }

    private void ShowHistoryFilters()
    {
        firstDayLabel.Text = FormatDay(historyPeriod.From);
        lastDayLabel.Text = FormatDay(historyPeriod.To);
        gameLabel.Text = game.Title;
    }
}
