/*
 * Builds the node tree of the table list and connects its parts to the components that run it.
 * MakeNode calls a helper for each area; the helpers hand labels, buttons and nodes back through
 * out parameters, and these become properties of components such as TableList and BetList. One
 * list of BetTableTile is shared: MakeTable appends to it, and BetList receives it. The tiles
 * start hidden and many texts start empty, so the code here settles where things go rather than
 * what they show.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.CardTable.List;

/// <summary>Builds the table list: the bets in three groups (zones), between a bar with balances and one with buttons.</summary>
internal static class TableListLook
{
    /// <summary>
    /// The zones start at 112, 344 and 576. Each is 208 high, which leaves gaps of 24, and the last
    /// one ends at 784, above the bottom bar at 812.
    /// </summary>
    private const float ZoneTop = 112, ZoneSpacing = 232;

    /// <summary>
    /// The order counts: an entry's index sets how far down its zone lies and which numbers its
    /// bets get. A fourth entry would start at 112 + 3 * 232 = 808 and run into the bottom bar.
    /// </summary>
    private static readonly (string Name, FeltColour Felt, string Picture)[] zones =
    [
        ("Vườn Sen", FeltColour.Jade, "journey/symbol-1-lotus"),
        ("Bến Thuyền", FeltColour.Blue, "war/boat"),
        ("Lầu Rồng", FeltColour.Wine, "pearls/symbol-9-dragon"),
    ];

    public static Node MakeNode(CardGameInfo game)
    {
        // Filled as a side effect of MakeZone. The spread below runs the Select at once, so the
        // tiles are in the list, zone by zone, before BetList gets it.
        List<BetTableTile> tables = [];
        // Arguments are evaluated from top to bottom, and later ones use what earlier ones assign
        // through out: BetList needs the loading indicator and the entrance, for example. This
        // limits how the children can be reordered. The seat finder gets a function instead of a
        // value, so that it reads the panel's selection at the time of the call.
        return new Node(SceneNames.TableList, FillParent,
            new Node("river", OnCanvas(0, -60, 1911, 1075), new Picture("places/river-night")),
            Ui.Surface("dim", FillParent, new Surface("#660A0F38 #990A0F38@50 #F00A0F38@72 #F00A0F38", 0)),
            Ui.Group("zones", FillParent, [.. zones.Select((zone, index) => MakeZone(index, zone.Name, zone.Felt, zone.Picture, tables))]),
            LoadingIndicator.MakeNode(AroundPointOnCanvas(967, 448, 30)).AssignTo(out LoadingIndicator loadingIndicator)
                .With(
                    new RoomEntrance().AssignTo(out RoomEntrance roomEntrance),
                    new BetList { Tables = tables, LoadingIndicator = loadingIndicator, RoomEntrance = roomEntrance }
                        .AssignTo(out BetList bets)),
            MakeSearchCover(out Node ring).Hidden().AssignTo(out Node searchCover),
            MakeTopBar(out Label title, out Button back, out Button rechargeButton),
            MakeBottomBar(out Button quickPlayButton, out Button createTableButton),
            CreateTablePanelLook.MakeNode(game).AssignTo(out CreateTablePanel panel))
            .With(new SeatFinder { DefaultMaxRaiseInBets = () => panel.SelectedMaxRaiseInBets }.AssignTo(out SeatFinder seatFinder))
            .With(new TableList
            {
                Bets = bets,
                RoomEntrance = roomEntrance,
                SeatFinder = seatFinder,
                Panel = panel,
                transPanel = searchCover,
                SearchRing = ring,
                gameNameFull = title,
                QuickPlayButton = quickPlayButton,
                CreateTableButton = createTableButton,
                Back = back,
                RechargeButton = rechargeButton,
            });
    }

    private static Node MakeZone(int index, string name, FeltColour felt, string picture, List<BetTableTile> tables)
    {
        TextStyle nameStyle = new(26, FontWeight.ExtraBold, SKColors.White) { OutlineWidth = 6, OutlineColour = felt.GetDarkestColour() };
        Node zone = Ui.SunkenArea("zone" + index, OnCanvas(40, ZoneTop + index * ZoneSpacing, 1626, 208), 26, 0.6f,
            Ui.Surface("sign", InParent(16, 16, 196, 176), new BetZoneSignDrawing(felt),
                new Node("picture", AroundPointInParent(98, 66, 56), new Picture(picture)),
                Ui.Text("name", Centre(98, 152, 180).InParent, name, nameStyle)));
        // Bets are 328 wide and start 346 apart, so a fourth one ends at 244 + 3 * 346 + 328 =
        // 1610, just inside the zone's width of 1626. A fifth would not fit.
        for (int i = 0; i < BetLevel.LevelsPerZone; i++)
        {
            // The numbers run on across the zones: the first bet of the second zone has the number
            // LevelsPerZone. The number is also the tile's index in the list, because tiles are
            // added in the same order.
            zone.Add(MakeTable($"bet{index * BetLevel.LevelsPerZone + i}", InParent(244 + 346 * i, 22, 328, 164), felt, tables));
        }

        return zone;
    }

    private static Node MakeTable(string name, Box box, FeltColour felt, List<BetTableTile> tables)
    {
        Picture chip = new();
        Label amount = new("", TextStyles.Balance) { AutoSize = true, MaxWidth = 190 };
        Node lockBadge = Ui.Picture("lock", AroundPointInParent(288, 138, 23), "badges/lock");
        Surface suggestionBackground = new(Palette.GoldFace, 15) { Shadow = (3, 3, 0.45f) };
        // Centred on the lower edge of the tile: in a box of 328 by 164 it starts at 126 and 149
        // and is 30 high, so half of it hangs out below. It still ends inside the zone, at 22 +
        // 179 = 201 of 208.
        Node suggestion = Ui.Surface("proposal", InParent(box.Width / 2 - 38, box.Height - 15, 76, 30), suggestionBackground,
            new PointerListener(),
            new Node("text", FillParent, new Label("Gợi ý", new(17, FontWeight.ExtraBold, Palette.Brown))));
        Node content = new("content", FillParent,
            new Node("bet", FillParent, new StackLayout { Gap = 6, Align = 0.5f },
                new Node("chip", InParent(0, 0, 80, 80), chip),
                new Node("amount", InParent(0, 0, 0, 0), amount)),
            lockBadge.Hidden(),
            suggestion.Hidden());
        BetTableTile table = new()
        {
            Felt = felt,
            Content = content,
            AmountLabel = amount,
            ChipPicture = chip,
            LockBadge = lockBadge,
            SuggestionBadge = suggestion,
        };
        tables.Add(table);
        return new Node(name, box, new Button(), table, content).Hidden();
    }

    /// <summary>Covers the bets while the client looks for a seat. The ring turns on the selected bet.</summary>
    private static Node MakeSearchCover(out Node ring) => Ui.Group("search", OnCanvas(0, 88, 1706, 724),
        new ColourFill(Palette.Ink.Fade(0.4f)), new InputBlocker(),
        new Node("ring", AroundPointInParent(853, 362, 30), new Spinner()).AssignTo(out ring));

    /// <summary>
    /// The children are made before With is called, so the variables that they assign are set when
    /// PlayerInfoBar takes them. The recharge button goes there and also, through the out
    /// parameter, to TableList.
    /// </summary>
    private static Node MakeTopBar(out Label title, out Button back, out Button rechargeButton) => Ui.Surface(
        "top", OnCanvas(0, 0, 1706, 88), new ScreenBar(),
        Ui.TitleBoard("game", "").AssignTo(out title),
        Ui.RoundButton("back", AroundPointOnCanvas(48, 43, 30), "back", shortcut: Key.Escape).AsBackButton().AssignTo(out back),
        Ui.Avatar("face", AroundPointOnCanvas(130, 43, 36)).AssignTo(out Picture face),
        Ui.Text("name", Left(178, 39, 360), "", new(24, FontWeight.Bold, Palette.Cream)).AssignTo(out Label name),
        Ui.Picture("token", AroundPointOnCanvas(188, 59, 11.5f), "chips/chip-plain"),
        Ui.Text("man", Left(204, 65, 330), "", new(17, FontWeight.Bold, Palette.SoftBlue)).AssignTo(out Label man),
        Ui.Balance("gold", OnCanvas(1158, 18, 300, 50)).AssignTo(out CountUp gold),
        Ui.Button("recharge", OnCanvas(1474, 16, 138, 50), "Nạp", ButtonColour.Blue, icon: "plus", fontSize: 25)
            .AssignTo(out rechargeButton),
        Ui.RoundButton("settings", AroundPointOnCanvas(1658, 43, 30), "gear").AssignTo(out Button settings))
        .With(new PlayerInfoBar
        {
            Avatar = face,
            UserName = name,
            ManBalance = man,
            ChipBalance = gold,
            RechargeButton = rechargeButton,
            SettingsButton = settings,
        });

    /// <summary>
    /// The children are placed in canvas coordinates although they belong to the bar: 850 is 38
    /// below its top edge at 812. If the bar moves, their numbers and those in MakeChatPreview must
    /// change too.
    /// </summary>
    private static Node MakeBottomBar(out Button quickPlayButton, out Button createTableButton) => Ui.Surface(
        "bottom", OnCanvas(0, 812, 1706, 148), new ScreenBar(IsAtBottom: true),
        MakeChatPreview(),
        Ui.Button("create", OnCanvas(1064, 850, 240, 66), "Tạo bàn", ButtonColour.Blue, icon: "plus", fontSize: 27)
            .AssignTo(out createTableButton),
        Ui.Button("quick", OnCanvas(1320, 850, 346, 66), "Chơi nhanh", fontSize: 29).AssignTo(out quickPlayButton));

    private static Node MakeChatPreview()
    {
        PointerListener panel = new();
        Node chatArea = Ui.SunkenArea("chat", OnCanvas(40, 832, 1000, 108), 20, 0.62f, panel);
        Label[] lines = new Label[3];
        for (int i = 0; i < lines.Length; i++)
        {
            // The lines are placed at 864, 893 and 922, with index 0 at the top. Their width ends
            // at 64 + 880 = 944, which keeps them clear of the round button on the right.
            chatArea.Add(Ui.Text("line" + i, Left(64, 864 + 29 * i, 880), "", TextStyles.Secondary).AssignTo(out lines[i]));
            lines[i].UsesMarkup = false; // messages are shown as typed, including tags
        }

        return chatArea.With(
            Ui.RoundButton("open", AroundPointOnCanvas(992, 886, 27), "chat").AssignTo(out Button open),
            new ChatPreview { Lines = lines, Panel = panel, OpenButton = open });
    }
}
