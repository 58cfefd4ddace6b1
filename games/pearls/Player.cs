using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

/// <summary>Who plays here.</summary>
internal sealed class Player : Component
{
    private const int Letters = 15;

    public static Node Make() => Ui.Group("player", All, new Player(),
        Ui.Face("avatar", OnDisc(46, 184, 25)),
        Ui.Text("name", Left(82, 191), "", new TextStyle(20, Weight.Bold, Palette.Cream).Outlined(5, "#08204A")));

    protected override void OnEnable()
    {
        SessionData session = Host.Get<SessionData>();
        Label name = Node.Get<Label>("name");
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(session.ShownName, Letters)); // as he wrote it
        session.AvatarChanged.Listen(UntilDisabled, Show);
        Show(session.avatarSprite);
    }

    private void Show(string avatar) => Node.Get<Picture>("avatar/face").Name = avatar;
}
