using static Korval.Engine.Box;

namespace Korval.Games.TienLen.Board;

/// <summary>The players who can be asked to the table, by their names. It comes from below.</summary>
internal sealed class InvitePanel : Component
{
    private RowList<string> rows = null!;

    public static Node Make()
    {
        InvitePanel panel = new();
        Node window = Ui.Window("window", On(553, 200, 600, 560), "Mời người chơi", null,
            Ui.Rows("players", In(34, 56, 532, 470), 10, Row, out panel.rows, Ui.Empty(532, 470, "Chưa có ai đang tìm bàn.", "menu/friends")));
        Node dialog = Ui.Dialog("invite panel", window, close: true, pressBeside: true, from: new(0, -Host.CanvasHeight)).With(panel);
        dialog.Get<Popup>().SlideSeconds = 0.35;
        return dialog;
    }

    private static Node Row() => Ui.Surface("row", In(0, 0, 532, 62), new Surface("#13FFFFFF", 12),
        Ui.Text("name", TextPlace.Left(24, 39, 330).Inside, "", Texts.Name),
        Ui.Button("invite", In(388, 8, 132, 46), "Mời", ButtonColour.Blue, size: 20));

    protected override void OnEnable()
    {
        rows.Show([], static name => name, static (_, _) => { });
        this.Ask(ZonePlayers.Request, reply => rows.Show(ZonePlayers.Read(reply), static name => name, Fill));
    }

    private void Fill(Node row, string name)
    {
        Label label = row.Get<Label>("name");
        (label.Tags, label.Text) = (false, name);
        Button invite = row.Get<Button>("invite");
        invite.Usable = true;
        invite.Node.SetText("Mời");
        invite.Clicked = () => this.Ask(ZonePlayers.Invite(name), _ =>
        {
            invite.Usable = false;
            invite.Node.SetText("Đã mời");
        }, pressed: invite);
    }
}
