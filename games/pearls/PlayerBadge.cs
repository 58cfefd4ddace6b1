/*
 * Places an avatar and a name on the canvas and fills them from SessionData. MakeNode wires up the
 * two views, and OnEnable fills them each time the badge is enabled. The avatar follows later
 * changes, while the name is read only on enabling.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>The player's avatar and name.</summary>
internal sealed class PlayerBadge : Component
{
    private const int MaxNameLength = 15;

    /// <summary>
    /// Assigned in MakeNode through AssignTo; null! only quiets the compiler until then.
    /// </summary>
    private Picture avatarPicture = null!;
    private Label name = null!;

    public static Node MakeNode()
    {
        PlayerBadge player = new();
        return Ui.Group("player", FillParent, player,
            Ui.Avatar("avatar", AroundPointOnCanvas(46, 184, 25)).AssignTo(out player.avatarPicture),
            Ui.Text("name", Left(82, 191, 190), "", new TextStyle(20, FontWeight.Bold, Palette.Cream).WithOutline(5, "#08204A"))
                .AssignTo(out player.name));
    }

    protected override void OnEnable()
    {
        SessionData session = Host.Get<SessionData>();
        name.UsesMarkup = false; // tags in a name are shown as text
        name.Text = AppUtil.TruncateText(session.ShownName, MaxNameLength);
        // Ends with the disabling, so enabling again does not leave two listeners.
        session.AvatarChanged.Listen(UntilDisabled, Show);
        Show(session.avatarSprite);
    }

    private void Show(string avatar) => avatarPicture.Name = avatar;
}
