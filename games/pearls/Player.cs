/*
 * Shows the avatar and the shortened name from the session. Make creates the nodes and fills the
 * fields, and OnEnable then reads the session and listens for a new avatar until the component is
 * disabled.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

/// <summary>Who plays here.</summary>
internal sealed class Player : Component
{
    private const int Letters = 15;

    /// <summary>
    /// Set by Make through As, before OnEnable uses it.
    /// </summary>
    private Picture face = null!;
    private Label name = null!;

    public static Node Make()
    {
        Player player = new();
        return Ui.Group("player", All, player,
            Ui.Face("avatar", OnDisc(46, 184, 25)).As(out player.face),
            Ui.Text("name", Left(82, 191), "", new TextStyle(20, Weight.Bold, Palette.Cream).Outlined(5, "#08204A")).As(out player.name));
    }

    protected override void OnEnable()
    {
        SessionData session = Host.Get<SessionData>();
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(session.ShownName, Letters)); // as he wrote it
        session.AvatarChanged.Listen(UntilDisabled, Show);
        // The listener only reports later changes, so the present avatar is set here.
        Show(session.avatarSprite);
    }

    private void Show(string avatar) => face.Name = avatar;
}
