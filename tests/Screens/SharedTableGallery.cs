using Korval.CardTable;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>What several card tables share, before and beside their own pictures.</summary>
internal static class SharedTableGallery
{
    private static readonly Guest[] guests =
    [
        new(0, "maytrang", 12_345_678, Id: 8), new(1, "Ha Vy", 1_234_567_890, Id: 3), new(2, "Hai Au", 88_450_000, Id: 5), new(3, "HoangPhuong", 7_842_300, Owner: true, Id: 2),
        new(4, "Cao Do", 0, Id: 11), new(5, "Tuan Kiet", 96_500_000, Id: 10),
    ];

    public static readonly Entry[] Entries =
    [
        new("shared-bets", client =>
        {
            (TableScript script, SampleTable table) = Open(client);
            script.EnterState("bet");
            script.SetTurn(-1, 20, 5);
            script.Attribute(1, "bet", 4);
            script.Attribute(2, "bet", 12);
            table.Seats[4].AllIn = true;
            table.Pot.Show(14_500_000);
            client.Host.Click("bet");
            client.Host.Advance(0.6);
        }),
        new("shared-payment", client =>
        {
            (_, SampleTable table) = Open(client);
            table.Pot.Show(34_500_000);
            table.Pot.IsFull = true;
            table.Rows[0].Light([10, 23]);
            table.Rows[4].Light([]);
            table.Node.Get<MomentLight>("moment light").Show(1300, 420, 160, 900, 0.66f);
            table.Pot.Gather(table.Bets);
            client.Host.Advance(1);
            table.Pot.Pay(10_000_000, table.Bets[1].Middle);
            table.Pot.Pay(24_500_000, new(390, 160), roundCards: true);
            client.Host.Advance(0.35);
        }),
    ];

    private static (TableScript Script, SampleTable Table) Open(TestClient client)
    {
        client.LogIn();
        SampleTable.Add(client.Host.Host);
        TableScript script = new(client, 0, guests)
        {
            States = [("bet", 0), ("prepare", 0)],
            Board =
            [
                new(0, 1, 6, 30, 16, 27), new(0, 2) { Count = 3 }, new(1, 1, 10, 23, 8), new(1, 2) { Count = 5 }, new(2, 1, 0, 26), new(2, 2) { Count = 10 },
                new(3, 1, 52, 52), new(4, 1, 14, 28, 3, 17, 44), new(4, 2) { Count = 2 }, new(5, 1, 48, 7, 31), new(5, 2) { Count = 1 },
            ],
        };
        script.Open(SampleTable.Scene);
        client.Host.Advance(0.5);
        return (script, client.Host.Host.Scenes.Current!.Get<SampleTable>());
    }
}
