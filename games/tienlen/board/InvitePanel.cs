using static Korval.Engine.Box;

namespace Korval.Games.TienLen.Board;

/// <summary>Slides out at the bottom with the players who look for a table: a press invites one of them.</summary>
internal sealed class InvitePanel : Component
{
    private const float Width = 860;
    private readonly HashSet<string> invited = [];
    private IReadOnlyList<string> players = [];
    private RowList<string> list = null!;
    private Node waiting = null!, nobody = null!;

    public static Node Make(out Popup popup)
    {
        InvitePanel panel = new();
        Node node = Ui.Dialog("invite panel", Ui.Window("window", On(423, 520, Width, 412), "Mời vào bàn", null,
            new Node("players", In(34, 56, Width - 68, 322), new Clip(), new ScrollView { Bar = Ui.ScrollBar },
                new Node("content", In(0, 0, 0, 0), new Grid { Columns = 3, Cell = new(252, 64), Step = new(266, 76), Fit = true }, new RowList<string>(Player).Out(out panel.list)) { Pivot = new(0, 1) }),
            Ui.Empty(Width, 412, "Chưa có ai đang tìm bàn.", "menu/friends").As(out panel.nobody),
            new Node("waiting", InDisc(Width / 2, 212, 26), new Ring { Turning = true }).As(out panel.waiting)), close: true, pressBeside: true, from: new(0, -960)).As(out popup);
        popup.SlideSeconds = 0.35;
        return node.With(panel);
    }

    private static Node Player() => Ui.Pressable("player", In(0, 0, 252, 64), null, new PressLook { Light = 0.08f },
        new Skin(RowSurface.Of(0)),
        Ui.Icon("user", In(16, 19, 26, 26)),
        Ui.Text("name", TextPlace.Left(54, 40, 150).Inside, "", Texts.Name),
        Ui.Picture("check", In(214, 20, 24, 24), "icons/check", Palette.Jade1));

    protected override void OnEnable()
    {
        (waiting.Active, nobody.Active) = (true, false);
        Show([]);
        Host.Get<IInvites>().FindPlayers(this, found =>
        {
            invited.Clear();
            (waiting.Active, nobody.Active) = (false, found?.Count == 0);
            Show(found ?? []);
        });
    }

    private void Show(IReadOnlyList<string> found)
    {
        players = found;
        list.Show(players, static name => name, (row, name) =>
        {
            row.Get<Label>("name").Text = Markup.Literal(name);
            row.Find("check")!.Active = invited.Contains(name);
            row.Get<Button>().Usable = !invited.Contains(name);
            row.Get<Button>().Clicked = () => Invite(name);
        });
    }

    private void Invite(string name)
    {
        invited.Add(name);
        Host.Get<IInvites>().Invite(name);
        Show(players);
    }
}
