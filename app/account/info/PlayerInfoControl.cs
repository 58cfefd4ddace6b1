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

    public required HistoryTable History { get; init; }
    public required Popup PasswordPopup { get; init; }
    public required Popup AvatarPopup { get; init; }
    public required DatePopup DatePopup { get; init; }
    public required GamePopup GamePopup { get; init; }

    public HistoryQuestion Question => new(game.Code, Text(days.From), Text(days.To));

    private static string Text(DateOnly day) => day.ToString(HistoryTable.Day, CultureInfo.InvariantCulture);

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        DateOnly today = DateOnly.FromDateTime(Host.Today.DateTime);
        days = (today.AddDays(-DaysAtFirst), today);
        session.AvatarChanged.Listen(UntilDestroyed, picture => Node.Get<Picture>("avatar/face").Name = picture);
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPlayer());

        Node.Get<Button>("avatar").Clicked = OpenChangeAva;
        Node.Get<Button>("change password").Clicked = PasswordPopup.Open;
        Node.Get<Button>("verify").Clicked = () => Host.Get<ILogin>().DoAuthen(this, Node.Get<Button>("verify"));
        Node.Get<Button>("recharge").Clicked = () => Node.Get<AccountFrame>().LeadTo(() => Host.Get<Doors>().Open(Door.Recharge));
        Node.Get<Button>("from").Clicked = () => DatePopup.Open(day => ChangeDays((day, days.To)));
        Node.Get<Button>("to").Clicked = () => DatePopup.Open(day => ChangeDays((days.From, day)));
        Node.Get<Button>("game").Clicked = () => GamePopup.Open(game, DoGameSelect);
        Node.Get<Button>("search").Clicked = History.Search;

        ShowPlayer();
        ShowQuestion();
        this.AskProfile(OnProfile);
    }

    private void OnProfile()
    {
        ShowPlayer();
        if (session.phoneNumber.Length > 0)
        {
            this.AskVipPoints(points => Node.Get<Label>("vip").Text = $"Điểm VIP: {points}");
        }
    }

    private void ShowPlayer()
    {
        bool hasPhone = session.phoneNumber.Length > 0;
        Node.Get<Label>("nick").Text = session.loginType == "fb" ? session.nickname : AppUtil.TruncateText(session.nickname, 12);
        Node.Get<Picture>("avatar/face").Name = session.avatarSprite;
        Node.Get<Label>("phone").Text = hasPhone ? "SĐT: " + session.phoneNumber : "";
        Node.Find("change password")!.Active = session.HasPassword;
        Node.Find("verify")!.Active = !hasPhone && !session.storeReviewMode;
        Node.Find("recharge")!.Active = !session.storeReviewMode;
        Node account = Node.Find("account")!;
        (float room, int ways) = (account.Width, account.Children.Count(static way => way.Active));
        (account.Active, bool both) = (ways > 0, ways == 2);
        Node.Find("ways")!.Active = ways > 0 || !session.storeReviewMode; // an empty window says nothing
        foreach (Node way in account.Children)
        {
            way.Width = both ? (room - 14) / 2 : room;
            (way.Get<Label>("label").FontSize, way.Get<Label>("label").Maximum) = (both ? 20 : 24, way.Width - 42);
        }
    }

    // ---- the avatar

    private void OpenChangeAva()
    {
        if (session.loginType != "fb") // there he has a picture of his own
        {
            AvatarPopup.Open();
        }
    }

    /// <summary>Every screen that shows the player follows. The server is not told.</summary>
    public void SelectAvatar(int index)
    {
        AvatarPopup.Close();
        session.avatarSprite = Avatars.Picture(index);
    }

    // ---- the history

    private void ChangeDays((DateOnly, DateOnly) chosen)
    {
        days = chosen;
        ShowQuestion();
    }

    private void DoGameSelect(GameFilter chosen)
    {
        game = chosen;
        ShowQuestion();
        History.Search();
    }

    private void ShowQuestion()
    {
        Node.Get<Label>("from/label").Text = Text(days.From);
        Node.Get<Label>("to/label").Text = Text(days.To);
        Node.Get<Label>("game/label").Text = game.Title;
    }
}
