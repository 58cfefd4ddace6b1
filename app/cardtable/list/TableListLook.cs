using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.CardTable.List;

/// <summary>The table list: strips with the player and his ways on, between them the bets of one card game in three zones.</summary>
internal static class TableListLook
{
    private const float ZoneTop = 112, ZoneStep = 232;

    private static readonly (string Name, Felt Felt, string Picture)[] zones =
    [
        ("Vườn Sen", Felt.Jade, "journey/symbol-1-lotus"), ("Bến Thuyền", Felt.Blue, "war/boat"), ("Lầu Rồng", Felt.Wine, "pearls/symbol-9-dragon"),
    ];

    public static Node Make(CardGameInfo game)
    {
        List<BetTable> tables = [];
        return new Node(SceneNames.TableList, All,
            new Node("river", On(0, -60, 1911, 1075), new Picture("places/river-night")),
            Ui.Surface("dim", All, new Surface("#660A0F38 #990A0F38@50 #F00A0F38@72 #F00A0F38", 0)),
            Ui.Group("zones", All, [.. zones.Select((zone, place) => Zone(place, zone.Name, zone.Felt, zone.Picture, tables))]),
            Waiting.Make(OnDisc(967, 448, 30)).As(out Waiting waiting).With(new BetList { Tables = tables, Waiting = waiting }.Out(out BetList bets)),
            Search(out Node ring).Hidden().As(out Node search),
            Top(out Label title, out Button back, out Button recharge),
            Bottom(out Button quick, out Button create),
            CreatePanelLook.Make(game).As(out CreatePanel panel))
            .With(new TableEntrance { Maximum = () => panel.Maximum }.Out(out TableEntrance entrance))
            .With(new TableList
            {
                Bets = bets,
                Entrance = entrance,
                Panel = panel,
                transPanel = search,
                Ring = ring,
                gameNameFull = title,
                Quick = quick,
                Create = create,
                Back = back,
                Recharge = recharge,
            });
    }

    private static Node Zone(int place, string name, Felt felt, string picture, List<BetTable> tables)
    {
        Node zone = Ui.Well("zone" + place, On(40, ZoneTop + place * ZoneStep, 1626, 208), 26, 0.6f,
            Ui.Surface("sign", In(16, 16, 196, 176), new ZoneSign(felt),
                new Node("picture", InDisc(98, 66, 56), new Picture(picture)),
                Ui.Text("name", Mid(98, 152, 180).Inside, name, new(26, Weight.ExtraBold, SKColors.White) { Outline = 6, OutlineColour = felt.Darkest() })));
        for (int i = 0; i < BetLevel.InZone; i++)
        {
            zone.Add(Table($"bet{place * BetLevel.InZone + i}", In(244 + 346 * i, 22, 328, 164), felt, tables));
        }

        return zone;
    }

    private static Node Table(string name, Box box, Felt felt, List<BetTable> tables)
    {
        Picture chip = new();
        Label amount = new("", Texts.Balance) { Fit = true, Maximum = 190 };
        Node badge = Ui.Picture("lock", InDisc(288, 138, 23), "badges/lock");
        Node proposal = Ui.Surface("proposal", In(box.Width / 2 - 38, box.Height - 15, 76, 30), new Surface(Palette.GoldFace, 15) { Shadow = (3, 3, 0.45f) },
            new Node("text", All, new Label("Gợi ý", new(17, Weight.ExtraBold, Palette.Brown))));
        Node content = new("content", All,
            new Node("bet", All, new Row { Gap = 6, Align = 0.5f }, new Node("chip", In(0, 0, 80, 80), chip), new Node("amount", In(0, 0, 0, 0), amount)),
            badge.Hidden(),
            proposal.Hidden());
        BetTable table = new() { Felt = felt, Content = content, Amount = amount, Chip = chip, Lock = badge, Proposal = proposal };
        tables.Add(table);
        return new Node(name, box, new Button(), table, content).Hidden();
    }

    /// <summary>Covers the bets while a table is looked for; the ring turns on the one that was chosen.</summary>
    private static Node Search(out Node ring) => Ui.Group("search", On(0, 88, 1706, 724),
        new Shade(Palette.Ink.Fade(0.4f)), new Cover(),
        new Node("ring", InDisc(853, 362, 30), new Ring { Turning = true }).As(out ring));

    private static Node Top(out Label title, out Button back, out Button recharge) => Ui.Surface("top", On(0, 0, 1706, 88), new Strip(),
        Ui.TitleBoard("game", "").As(out title),
        Ui.RoundButton("back", OnDisc(48, 43, 30), "back", shortcut: Key.Escape).LeadingBack().As(out back),
        Ui.Face("face", OnDisc(130, 43, 36)).As(out Picture face),
        Ui.Text("name", Left(178, 39, 360), "", new(24, Weight.Bold, Palette.Cream)).As(out Label name),
        Ui.Picture("token", OnDisc(188, 59, 11.5f), "chips/chip-plain"),
        Ui.Text("man", Left(204, 65, 330), "", new(17, Weight.Bold, Palette.Soft)).As(out Label man),
        Ui.Balance("gold", On(1158, 18, 300, 50)).As(out CountUp gold),
        Ui.Button("recharge", On(1474, 16, 138, 50), "Nạp", ButtonColour.Blue, icon: "plus", size: 25).As(out recharge),
        Ui.RoundButton("settings", OnDisc(1658, 43, 30), "gear").As(out Button settings))
        .With(new PlayerStrip { Face = face, UserName = name, Man = man, Chip = gold, Recharge = recharge, Settings = settings });

    private static Node Bottom(out Button quick, out Button create) => Ui.Surface("bottom", On(0, 812, 1706, 148), new Strip(AtBottom: true),
        Chat(),
        Ui.Button("create", On(1064, 850, 240, 66), "Tạo bàn", ButtonColour.Blue, icon: "plus", size: 27).As(out create),
        Ui.Button("quick", On(1320, 850, 346, 66), "Chơi nhanh", size: 29).As(out quick));

    private static Node Chat()
    {
        Node well = Ui.Well("chat", On(40, 832, 1000, 108), 20, 0.62f, new Touch().Out(out Touch panel));
        Label[] lines = new Label[3];
        for (int i = 0; i < lines.Length; i++)
        {
            well.Add(Ui.Text("line" + i, Left(64, 864 + 29 * i, 880), "", Texts.Secondary).As(out lines[i]));
            lines[i].Tags = false; // as typed
        }

        return well.With(
            Ui.RoundButton("open", OnDisc(992, 886, 27), "chat").As(out Button open),
            new ChatLines { Lines = lines, Panel = panel, Open = open });
    }
}
