/*
 * Guards the format of the stored accounts: data written under today's names must survive a load
 * and a save. The test writes StoredFile to a temporary folder, lets Accounts load it, asks for
 * each stored class by reflection, saves, and compares the two JSON documents value by value. The
 * class names in the file are the link between the two halves, as GetStoredClass turns them into
 * the types with which GetData and GetPortalData are called.
 */
using System.Reflection;
using System.Text.Json.Nodes;
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class StoredDataTests
{
    /// <summary>
    /// A file of the current format, with every class that is stored. The names in it must never change: the server would no longer find
    /// what players have. Values that are only calculated are left out.
    /// </summary>
    private const string StoredFile = """
        {
          "Accounts": [{
            "Id": 204815, "Name": "maytrang", "DisplayName": "Mây Trắng", "Password": "c2FsdA==:aGFzaA==", "DeviceHash": "5e8f",
            "Phone": "0900204815", "Avatar": 5, "Gold": 1234567, "Man": 8, "Purchases": ["GPA.1234"], "Friends": [1001],
            "Kept": { "Entries": {
              "Korval.Practice.BestHands+Finest": { "Day": "2026-03-01", "Hands": { "phom": 4711 } },
              "Korval.Practice.History+Plays": { "All": [{
                "Number": 1482001, "Time": "2026-03-01T20:15:00+07:00", "Code": "war", "Title": "War", "Bet": 100, "Change": -100, "Balance": 900
              }] },
              "Korval.Practice.History+Wins": { "739676 war": 2000 },
              "Korval.Practice.Relief+Generosity": { "LastDay": "2026-03-01", "Gold": 50000 },
              "Korval.Practice.HouseMail+Box": { "Letters": [{ "Time": 1772370900000, "Text": "Chào bạn!", "IsOfGift": true, "IsRead": true }] },
              "Korval.Practice.Payments+Used": { "Codes": ["KORVAL2026"], "Paid": 100000 },
              "Korval.Practice.Rewards+Orders": { "All": [{
                "Number": 5001, "Reward": "VTT 10,000 Đ", "Gold": 12500, "Time": "2026-03-01T20:15:00+07:00", "State": 1, "Card": "Mã thẻ: 9"
              }] },
              "Korval.Practice.AutoChessGame+Plays": { "All": [{
                "Number": 318201, "Time": "01-03 20:15", "Stake": "20 × 100", "Won": "15,000", "Great": "Thắng lớn"
              }] },
              "Korval.Practice.BauCuaGame+Plays": { "All": [{
                "Round": "#48201", "Time": "01-03 20:15", "Result": "Bầu-Tôm-Cua", "Bets": "Bầu 5K", "Change": 5000
              }] },
              "Korval.Practice.BonusGame+Awards": { "redblack": { "Bet": 100, "Times": 3, "IsTrial": true, "Opened": 1, "Won": 240 } },
              "Korval.Practice.CaoThapGame+Play": { "Bet": 1000, "Prize": 1850, "Cards": [7, 21], "Ends": 133.5, "IsForgotten": true },
              "Korval.Practice.DropBallGame+Balls": { "Left": 2, "Bet": 500, "IsTrial": true, "Won": 1500 },
              "Korval.Practice.LargeSlot+AllFreeSpins": { "Games": { "vazazaro 100": { "Left": 3, "Bet": 100, "Lines": [0, 19] } } },
              "Korval.Practice.TaiXiuGame+Plays": { "All": [{
                "Session": "#128461", "Time": "01-03 20:15", "Gold": 10000, "Side": 1, "Dice": [1, 2, 3], "Won": 20000, "Back": 1000
              }] },
              "Korval.Practice.WheelGame+Turns": { "Left": 5, "Free": 2, "Day": "2026-03-01" }
            } }
          }],
          "Kept": { "Entries": {
            "Korval.Practice.Glory+Boards": { "Games": { "war": [{
              "Time": "2026-03-01T20:15:00+07:00", "Name": "maytrang", "Bet": 100, "Gold": 43000, "IsJackpot": true
            }] } },
            "Korval.Practice.History+Count": { "Last": 1482001 },
            "Korval.Practice.Jackpots+Amounts": { "war 100": 45000 },
            "Korval.Practice.LobbyNews+WinNews": { "All": ["Chúc mừng maytrang trúng hũ 43,000 Gold ở War!"] },
            "Korval.Practice.Payments+Used": { "Codes": ["0a1b2c"], "Paid": 1 },
            "Korval.Practice.PrivateMessages+Letters": { "All": [{
              "One": 204815, "Other": 1001, "Messages": [{ "Time": 1772370900000, "Sender": 1001, "Text": "chào bạn" }], "Unread": { "204815": 1 }
            }] },
            "Korval.Practice.AutoChessGame+Count": { "Last": 318201 },
            "Korval.Practice.BauCuaGame+Rounds": { "Number": 48201, "Past": [{ "Number": 48201, "Dice": [0, 1, 2] }] },
            "Korval.Practice.TaiXiuGame+Rounds": { "Session": 128461, "Past": [{ "Session": 128461, "Dice": [1, 2, 3] }] }
          } }
        }
        """;

    [Fact]
    public void Every_kind_of_stored_data_can_be_read()
    {
        string folder = Directory.CreateTempSubdirectory("korval-stored-data").FullName;
        // Accounts is given only the folder, so this must be the file name that it looks for
        // itself.
        string path = Path.Combine(folder, "practice-accounts.json");
        File.WriteAllText(path, StoredFile);
        Accounts accounts = new(folder, new());
        Account player = accounts.Find("maytrang")!;
        // GetMethod searches by name among the public methods and throws when it finds two, so
        // GetData must stay public and without overloads. The same holds for GetPortalData below.
        MethodInfo getPlayerData = typeof(Accounts).GetMethod(nameof(Accounts.GetData))!;
        foreach (string className in player.Kept.Entries.Keys)
        {
            // The class is known only as text here, so the generic method is closed at run time.
            // An entry that no longer fits its class shows up in this call or in the comparison at
            // the end.
            getPlayerData.MakeGenericMethod(GetStoredClass(className)).Invoke(accounts, [player]);
        }

        // Parsed apart from Accounts, so it stays as written. It supplies the names of the
        // portal's entries and later the values to compare with.
        JsonNode stored = JsonNode.Parse(StoredFile)!;
        MethodInfo getPortalData = typeof(Accounts).GetMethod(nameof(Accounts.GetPortalData))!;
        foreach ((string className, _) in stored["Kept"]!["Entries"]!.AsObject())
        {
            getPortalData.MakeGenericMethod(GetStoredClass(className)).Invoke(accounts, []);
        }

        // Must come after both loops, so that the saved file holds the entries as their classes
        // have read them.
        accounts.Save();
        JsonNode saved = JsonNode.Parse(File.ReadAllText(path))!;
        // Deleted before the assertion, so lost values leave no folder behind.
        Directory.Delete(folder, recursive: true);
        // Looks in one direction only: a stored value that is missing or different after saving is
        // reported, while a newly added property is accepted.
        string[] lostValues = [.. GetValues(stored).Except(GetValues(saved))];
        Assert.True(lostValues.Length == 0, $"These stored values are lost:\n{string.Join('\n', lostValues)}");
    }

    /// <summary>
    /// The names are those of reflection, with a plus sign between a class and the class nested in
    /// it. A renamed or moved class throws here, and the exception carries the name that was not
    /// found.
    /// </summary>
    private static Type GetStoredClass(string name) => typeof(Accounts).Assembly.GetType(name, throwOnError: true)!;

    /// <summary>
    /// Flattens a document into one line for each simple value, such as "$.Accounts[0].Gold:
    /// 1234567". The path contains the index, so a list that comes back in another order counts as
    /// lost. Values are compared as text, so a time saved with another offset does too. Empty
    /// objects and lists yield no line, so a class added to StoredFile needs at least one value to
    /// be checked.
    /// </summary>
    private static IEnumerable<string> GetValues(JsonNode? node) => node switch
    {
        JsonObject properties => properties.SelectMany(static property => GetValues(property.Value)),
        JsonArray items => items.SelectMany(GetValues),
        _ => [$"{node!.GetPath()}: {node}"],
    };
}
