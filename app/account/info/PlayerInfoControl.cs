using System.Globalization;
using Korval.AccountUi.Frame;
using Korval.AccountUi.Profile;

namespace Korval.AccountUi.Info;

/// <summary>The player with his avatar, which he can change here, beside what he has played in the last days.</summary>
internal sealed class PlayerInfoControl : Component
{
    private const int DaysAtFirst = 3;

    private SessionData session = null!;
    private (DateOnly From, DateOnly To) days;
    private GameFilter game = GameFilter.All;

    // Its parts, filled in by the look.
    internal Node ways = null!, account = null!;
    internal Picture face = null!;
    internal Label nick = null!, phone = null!, vip = null!, from = null!, to = null!, played = null!;
    internal Button changePassword = null!, verify = null!, recharge = null!;
    internal HistoryTable history = null!;
    internal Popup passwordPopup = null!, avatarPopup = null!;
    internal DatePopup datePopup = null!;
    internal GamePopup gamePopup = null!;

    public HistoryQuestion Question => new(game.Code, Text(days.From), Text(days.To));

    private static string Text(DateOnly day) => day.ToString(HistoryTable.Day, CultureInfo.InvariantCulture);

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        DateOnly today = DateOnly.FromDateTime(Host.Today.DateTime);
        days = (today.AddDays(-DaysAtFirst), today);
        session.AvatarChanged.Listen(UntilDestroyed, picture => face.Name = picture);
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPlayer());

        ShowPlayer();
        ShowQuestion();
        this.AskProfile(OnProfile);
    }

    private void OnProfile()
    {
        ShowPlayer();
        if (session.phoneNumber.Length > 0)
        {
            this.AskVipPoints(points => vip.Text = $"Điểm VIP: {points}");
        }
    }

    private void ShowPlayer()
    {
        bool hasPhone = session.phoneNumber.Length > 0;
        nick.Text = session.loginType == "fb" ? session.nickname : AppUtil.TruncateText(session.nickname, 12);
        face.Name = session.avatarSprite;
        phone.Text = hasPhone ? "SĐT: " + session.phoneNumber : "";
        changePassword.Node.Active = session.HasPassword;
        verify.Node.Active = !hasPhone && !session.storeReviewMode;
        recharge.Node.Active = !session.storeReviewMode;
        (float room, int open) = (account.Width, account.Children.Count(static way => way.Active));
        (account.Active, bool both) = (open > 0, open == 2);
        ways.Active = open > 0 || !session.storeReviewMode; // an empty window says nothing
        foreach (Node way in account.Children)
        {
            way.Width = both ? (room - 14) / 2 : room;
            (way.Get<Label>("label").FontSize, way.Get<Label>("label").Maximum) = (both ? 20 : 24, way.Width - 42);
        }
    }

    public void Verify() => Host.Get<ILogin>().DoAuthen(this, verify);
    public void Recharge() => Node.Get<AccountFrame>().LeadTo(() => Host.Get<Doors>().Open(Door.Recharge));

    // ---- the avatar

    public void OpenChangeAva()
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
        session.avatarSprite = Avatars.Picture(index);
    }

    // ---- the history

    public void ChooseFirstDay() => datePopup.Open(day => ChangeDays((day, days.To)));
    public void ChooseLastDay() => datePopup.Open(day => ChangeDays((days.From, day)));
    public void ChooseGame() => gamePopup.Open(game, DoGameSelect);

    private void ChangeDays((DateOnly, DateOnly) chosen)
    {
        days = chosen;
        ShowQuestion();
    }

    private void DoGameSelect(GameFilter chosen)
    {
        game = chosen;
        ShowQuestion();
        history.Search();
    }

    private void ShowQuestion()
    {
        from.Text = Text(days.From);
        to.Text = Text(days.To);
        played.Text = game.Title;
    }
}
