/*
 * Fetches the names of players who can be invited and shows them in a grid, with a check mark on
 * those already invited. MakeNode builds the dialog and hands its Popup to the caller, which
 * decides when to open it. Each time the panel is enabled, it empties the list and starts a
 * search, whose answer arrives in a callback and goes to Show. Invite records the name and calls
 * Show again with the same players, which updates the row.
 */
using static Korval.Engine.Box;

namespace Korval.Games.TienLen.Board;

/// <summary>A panel that slides in from the bottom and lists players who are looking for a table. Clicking a player invites them.</summary>
internal sealed class InvitePanel : Component
{
    private const float Width = 860;
    /// <summary>
    /// Lasts until the next search is answered; after that, the same players can be invited again.
    /// </summary>
    private readonly HashSet<string> invitedNames = [];
    private IReadOnlyList<string> players = [];
    private RowList<string> list = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Node emptyMessage = null!;

    public static Node MakeNode(out Popup popup)
    {
        InvitePanel panel = new();
        // Three columns take 2 × 266 + 252 = 784 units, which fits the 792 (860 - 68) of the
        // scrolling area.
        GridLayout grid = new() { Columns = 3, CellSize = new(252, 64), CellStep = new(266, 76), Padding = 6, AutoSize = true };
        Node window = Ui.Window("window", OnCanvas(423, 520, Width, 412), "Mời vào bàn", null,
            new Node("players", InParent(34, 56, Width - 68, 322), new ClipMask(), new ScrollView { Bar = Ui.ScrollBar },
                new Node("content", InParent(0, 0, 0, 0),
                    grid,
                    new RowList<string>(MakePlayerRow).AssignTo(out panel.list))
                { Pivot = new(0, 1) }),
            Ui.EmptyListMessage(Width, 412, "Chưa có ai đang tìm bàn.", "menu/friends").AssignTo(out panel.emptyMessage),
            LoadingIndicator.MakeNode(AroundPointInParent(Width / 2, 212, 26)).AssignTo(out panel.loadingIndicator));
        Node node = Ui.Dialog("invite panel", window, hasCloseButton: true, closesOnOutsidePress: true, slideOffset: new(0, -960))
            .AssignTo(out popup);
        popup.SlideSeconds = 0.35;
        return node.With(panel);
    }

    private static Node MakePlayerRow() => Ui.Pressable("player", InParent(0, 0, 252, 64), null, new PressableLook { Light = 0.08f },
        new DrawingView(RowSurface.ForRow(0)),
        Ui.Icon("user", InParent(16, 19, 26, 26)),
        Ui.Text("name", TextPosition.Left(54, 40, 150).InParent, "", TextStyles.Name),
        Ui.Picture("check", InParent(214, 20, 24, 24), "icons/check", Palette.Jade1));

    protected override void OnEnable()
    {
        emptyMessage.Active = false;
        // Removes the rows of the previous opening, which would otherwise stay clickable until the
        // new answer arrives.
        Show([]);
        FindPlayers();
    }

    private void FindPlayers()
    {
        loadingIndicator.Show(true);
        Host.Get<IInvites>().FindPlayersToInvite(this, foundPlayers =>
        {
            invitedNames.Clear();
            loadingIndicator.Show(false);
            // Null means that the search failed and offers a retry, while an empty list is a valid
            // answer and shows the message.
            if (foundPlayers == null)
            {
                loadingIndicator.ShowRetry(FindPlayers);
                return;
            }

            emptyMessage.Active = foundPlayers.Count == 0;
            Show(foundPlayers);
        });
    }

    private void Show(IReadOnlyList<string> foundPlayers)
    {
        players = foundPlayers;
        list.Show(players, static name => name, (row, name) =>
        {
            row.Get<Label>("name").Text = Markup.Escape(name);
            row.Find("check")!.Active = invitedNames.Contains(name);
            row.Get<Button>().Usable = !invitedNames.Contains(name);
            row.Get<Button>().Clicked = () => Invite(name);
        });
    }

    private void Invite(string name)
    {
        // The name must be added before Show runs, because Show reads this set to mark and disable
        // the row.
        invitedNames.Add(name);
        Host.Get<IInvites>().Invite(name);
        Show(players);
    }
}
