/*
 * Prepares pictures of the shared controls in their states, and of shared panels: calendar, pager,
 * phone message and web page. ShowControlsInAllStates draws a grid with a row for each tested
 * control and a column for each state name, and puts the states on by real pointer input, by
 * properties and by keyboard focus. The panel entries lay a backdrop first, show the panel over
 * it, and then click or advance time to reach the state.
 */
using System.Numerics;
using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Screens;

/// <summary>Each control in all its states, and panels that many screens use.</summary>
internal static class ControlStatesGallery
{
    /// <summary>
    /// The position is the column number that the switch in ShowControlsInAllStates tests: 0 is
    /// left untouched and 6 is the error state. Reordering the names without the cases would put
    /// wrong headings over the columns.
    /// </summary>
    private static readonly string[] stateNames = ["Thường", "Di chuột", "Nhấn", "Bàn phím", "Tắt", "Chờ", "Lỗi"];

    /// <summary>
    /// Each function gets a box on the canvas and must return a node that itself holds the Control,
    /// because the grid calls Get&lt;Control&gt; on it. Width and Height size that box, centre it
    /// in its column and set the height of the row.
    /// </summary>
    private static readonly (string Name, Func<Box, Node> MakeNode, float Width, float Height)[] testedControls =
    [
        ("Nút vàng", box => Ui.Button("control", box, "Nhận quà"), 176, 60),
        ("Nút xanh", box => Ui.Button("control", box, "Sao chép", ButtonColour.Blue, icon: "copy"), 176, 60),
        ("Nút đỏ", box => Ui.Button("control", box, "Rời bàn", ButtonColour.Red), 176, 50),
        ("Nút ngọc", box => Ui.Button("control", box, "Nhận", ButtonColour.Jade), 176, 44),
        ("Nút tròn", box => Ui.RoundButton("control", box, "gear"), 60, 60),
        ("Liên kết", box => Ui.TextButton("control", Left(box.X, box.Y + 22), "Quên mật khẩu?", TextStyles.Link), 150, 28),
        ("Ô nhập", box => Ui.Field("control", box, "Nhập mã", "ticket"), 190, 58),
        ("Danh sách", box => Ui.Dropdown("control", box, 0, null, "500 Gold"), 190, 58),
        ("Công tắc", box => Ui.Switch("control", box, isOn: true), 84, 44),
        ("Thanh trượt", box => Ui.Slider("control", box, 0, 1, 0.6f), 180, 36),
        ("Hàng", box => Ui.Pressable("control", box, null, new() { Light = 0.08f, HoverRise = 0 }, new DrawingView(new Surface("#13FFFFFF", 12)), new Node("text", Box.FillParent, new Label("Hải Âu", TextStyles.Name))), 190, 50),
    ];

    /// <summary>
    /// Builds new entries at each read. The eleven tested controls give "states" and "states-1" to
    /// "states-10", where the number is the row that has the keyboard focus.
    /// </summary>
    public static IEnumerable<GalleryEntry> Entries =>
    [
        // Only one control at a time can have the keyboard focus, so there is one picture for each control.
        .. testedControls.Select((control, i) => new GalleryEntry(i == 0 ? "states" : $"states-{i}", client => ShowControlsInAllStates(client.Host, i))),
        new("calendar", client =>
        {
            TestHost host = client.Host;
            ShowBackdrop(host);
            DateOnly today = DateOnly.FromDateTime(host.Engine.LocalTime.DateTime);
            DayField dayField = host.Show(DayField.MakeNode("day", OnCanvas(300, 200, 300, 58))).Get<DayField>();
            // The latest day is set before a day is shown. The chosen day is two days earlier, so
            // the calendar has a chosen day, later days up to today, and days past the limit. All
            // follow the engine's clock.
            dayField.LatestDay = today;
            dayField.Show(today.AddDays(-2));
            host.Show(Calendar.MakeNode("open", 900, 262));
            host.Click("day");
            host.Advance(0.5);
        }),
        new("pager", client =>
        {
            TestHost host = client.Host;
            ShowBackdrop(host);
            // The windows stand at x = 40, 596 and 1152, which leaves 40 between them. They show
            // page 1, empty with a plain message and no next page; page 2, empty with a picture in
            // the message; and page 3 with five rows.
            for (int i = 0; i < 3; i++)
            {
                Node history = host.Show(Ui.Window("history", OnCanvas(40 + i * 556, 200, 516, 420), "Lịch sử", static () => { },
                    Ui.Rows("rows", InParent(30, 46, 456, 290), 8, static () => Ui.Surface("row", InParent(0, 0, 456, 48), new Surface("#13FFFFFF", 12), Ui.Text("text", Left(20, 31).InParent, "", TextStyles.Body)), out RowList<int> rows,
                        Ui.EmptyListMessage(456, 290, "Chưa có ván nào trong ngày này.", i == 0 ? null : "menu/history")),
                    Pager.MakeNode("pager", 258, 376)));
                rows.Show([.. Enumerable.Range(1, i == 2 ? 5 : 0)], static number => number, static (row, number) => row.SetText($"Ván {number}"));
                history.Get<Pager>("pager").Show(i + 1, hasNext: i > 0);
            }

            // All three windows have the name "history", so a path couldn't tell them apart. The
            // last child of the root is the third window, the last one shown, and its pager has a
            // next page to click.
            host.Click(host.Root.Children[^1].Find("pager/next")!);
            host.Advance(0.6);
        }),
        new("phone-message", client =>
        {
            TestHost host = client.Host;
            ShowBackdrop(host);
            host.Show(SmsDialog.MakeNode("message")).Get<SmsDialog>().Open("8098", "KVL 20 maytrang");
            host.Click("copy text");
            host.Advance(0.5);
        }),
        new("web-page", client => ShowPage(client.Host, new Browser())),
        new("web-page-no-browser", client => ShowPage(client.Host, new MissingBrowser())),
    ];

    /// <summary>
    /// Stands for a device on which no address can be opened: OpenAddress reports failure, and the
    /// dialog has to cope with that.
    /// </summary>
    private sealed class MissingBrowser : Browser
    {
        protected override bool OpenAddress(string address) => false;
    }

    private static void ShowPage(TestHost host, Browser browser)
    {
        ShowBackdrop(host);
        // The browser is added before the dialog opens, so that the dialog finds this one in the
        // engine.
        host.Engine.Add(browser);
        host.Show(WebPageDialog.MakeNode("page", "Xác thực")).Get<WebPageDialog>().Open("https://id.korval.example/verify?token=1");
        host.Advance(0.5);
    }

    private static void ShowBackdrop(TestHost host) => host.Show(new("backdrop", Box.FillParent,
        Ui.Picture("river", Box.FillParent, "places/river-night"),
        Ui.Group("dusk", Box.FillParent, new ColourFill(Palette.Dusk))));

    private static void ShowControlsInAllStates(TestHost host, int focusedRow)
    {
        host.Show(new("backdrop", Box.FillParent, new ColourFill(Palette.Night)));
        float top = 60;
        // Each hover and press gets its own pointer number, so all of them last until the picture
        // is taken. A shared pointer would leave one control as soon as it moved to the next.
        int pointerId = 10;
        Control? focusedControl = null;
        for (int column = 0; column < stateNames.Length; column++)
        {
            host.Show(Ui.Text("column", Centre(300 + column * 208, 40), stateNames[column], TextStyles.Label));
        }

        for (int row = 0; row < testedControls.Length; row++)
        {
            (string name, Func<Box, Node> make, float width, float height) = testedControls[row];
            host.Show(Ui.Text("row", Left(30, top + height / 2 + 6), name, TextStyles.Label));
            for (int column = 0; column < stateNames.Length; column++)
            {
                // Centres the control under its heading. In column 1 a control 176 wide starts at
                // 300 + 208 - 88 = 420.
                Node node = host.Show(make(OnCanvas(300 + column * 208 - width / 2, top, width, height)));
                Control control = node.Get<Control>();
                Vector2 centre = TestHost.GetCentre(node);
                switch (column)
                {
                    case 1:
                        host.Engine.Input.Move(centre, pointerId++);
                        break;
                    case 2:
                        host.Engine.Input.Press(centre, pointerId++);
                        break;
                    // In the other rows this column shows the control in its normal state.
                    case 3 when row == focusedRow:
                        focusedControl = control;
                        break;
                    case 4:
                        control.Usable = false;
                        break;
                    case 5:
                        control.Waiting = true;
                        break;
                    // Only controls with a FieldLook can show an error; the others stay normal in
                    // this column.
                    case 6 when node.TryGet<FieldLook>() is { } field:
                        field.HasError = true;
                        break;
                }
            }

            // Low controls still take 44, so their labels don't crowd. The first row, 60 high,
            // moves top from 60 to 144; the slider, 36 high, adds 68.
            top += Math.Max(height, 44) + 24;
        }

        host.Advance(0.5);
        // The focus is set after all presses, so no later press can take it away.
        host.Engine.Input.SetFocus(focusedControl, isFocusVisible: true);
    }
}
