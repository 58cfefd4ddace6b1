/*
 * Translates between command names, which the rest of the client uses, and the numbers that stand
 * for them in frames. The constructor starts from a built-in list, applies the caller's extra
 * entries on top, and freezes the result into two lookups, one for each direction. Nothing changes
 * after construction, so a name keeps its number for the lifetime of a table. The two directions
 * fail differently: GetNumber throws for an unknown name, because no frame can be built without a
 * number, while GetName returns a readable substitute, so that GameSocket can still log and route
 * a message with an unknown number.
 */
using System.Collections.Frozen;

namespace Korval.Net;

/// <summary>Maps the name of each command to its number in the protocol. The settings can add commands or change numbers.</summary>
public sealed class CommandTable
{
    /// <summary>
    /// Names must be unique here, because the constructor turns the list into a dictionary with
    /// ToDictionary, which throws on a repeated key. The numbers have gaps, for example between 315
    /// and 317, so they cannot serve as array indexes. This field must stay above Standard: static
    /// initializers run in textual order, and Standard reads the list while it is being created.
    /// </summary>
    private static readonly (int Number, string Name)[] standardCommands =
    [
        (300, "PONG"), (301, "PING"), (302, "LOGIN"), (303, "ALERT"), (304, "RIBBON_MESSAGE"), (305, "FEEDBACK"), (306, "RELOAD"),
        (307, "RELOAD_APP"), (308, "NAVIGATE"), (309, "ACHM_ACHIEVED"), (310, "PM.UNREAD"), (311, "BROADCAST"), (312, "INVITE"),
        (313, "GET_CLIENT_MODE"), (314, "SET_CLIENT_MODE"), (315, "CONFIG"), (317, "TRANSFER"), (324, "CHANGE_PASSWORD"),
        (325, "UPDATE_PROFILE"), (329, "REPORT_ABUSE"), (331, "CHAT.SEND"), (332, "CHAT.SUBS"), (333, "CHAT.LOAD"), (335, "CHAT.MSG"),
        (337, "HONOUR"), (352, "GET_SC_RECHARGE_DATA"), (354, "GET_SMS_RECHARGE_DATA"), (355, "RECHARGE_BY_GIFT_CODE"),
        (356, "GET_GOOGLE_RECHARGE_DATA"), (358, "GET_IOS_RECHARGE_DATA"), (360, "GET_SC_RECHARGE_DATA_EX"), (401, "ENTER_PLACE"),
        (402, "ENTER_CHILD_PLACE"), (403, "ENTER_PARENT_PLACE"), (404, "ENTER_SIBLING_PLACE"), (405, "CREATE_RULE"),
        (410, "KICK_PLAYER"), (411, "LIST_ZONE_TABLE"), (412, "LIST_ZONE_ROOM"), (413, "LIST_BET_AMT"), (414, "GET_TABLE_DATA"),
        (415, "TABLE_IN_ROOM_CHANGED"), (416, "SLOT_IN_TABLE_CHANGED"), (417, "START_MATCH"), (418, "GAMEOVER"), (419, "ENTER_STATE"),
        (420, "SET_TURN"), (421, "SET_PLAYER_STATUS"), (422, "SET_PLAYER_POINT"), (423, "SET_PLAYER_ATTR"), (425, "SPIN_LUCKY_WHEEL"),
        (426, "GET_REMAIN_SPIN"), (429, "BUY_ITEM"), (430, "GET_CURRENT_PATH"), (431, "BALANCE_CHANGED"), (432, "OWNER_CHANGED"),
        (433, "GET_TABLE_DATA_EX"), (501, "BET"), (502, "PLAY"), (518, "HIGHLIGHT"), (521, "TAKE_CARD"), (522, "SHOW_PLAYER_CARD"),
        (523, "CLEAR_CARDS"), (524, "SET_CARDS"), (525, "SELECT_CARDS"), (528, "SEND_CARD"), (529, "MOVE"), (531, "SET_REMAIN_TURN"),
        (537, "HIT"), (538, "STAY"), (539, "FIRE_CARD"), (540, "PASS_TURN"), (541, "SORT_CARD"), (542, "TAKE"), (543, "EAT"),
        (544, "REMOVE"), (545, "DROP_BAND"), (547, "DROP_AVAILABLE_BAND"), (549, "SUBMIT"), (553, "IGNORE"), (554, "GRAB"),
        (555, "DROP"), (556, "RAISE"), (557, "CHECK"), (558, "DEAL"), (559, "CALL"), (560, "FOLD"), (561, "OPEN"), (562, "DIVIDE_CHIP"),
        (563, "SPREAD"), (571, "UNBET"), (572, "SIDE_BET"), (573, "SELL_GATE"), (574, "BUY_GATE"), (601, "LOGIN_EX"),
        (602, "TOP_RICH_PLAYER"), (604, "PLAYER_PROFILE"), (605, "LIST_ZONE_PLAYER"), (606, "NOTIFY_ALL"), (607, "LOGIN_NEW"),
        (608, "PHONE.ACTIVE"), (701, "PM.LIST"), (702, "PM.CREATE"), (703, "PM.DELETE"), (711, "PLAYER.LIST"), (721, "FRIEND.LIST"),
        (722, "FRIEND.CREATE"), (723, "FRIEND.DELETE"), (744, "PM.SUBS"), (801, "GET_CASH_SHOP_DATA"), (802, "BUY_CASH_SHOP_ITEM"),
        (812, "REGISTER_ACCOUNT_EX"), (821, "CASH_OUT.GET_DATA"), (822, "CASH_OUT.EXCHANGE_ITEM"), (823, "CASH_OUT.GET_POLICY"),
        (824, "CASH_OUT.GET_PLAYER_VIP_POINT"), (825, "CASH_OUT.GET_HISTORY"), (826, "CASH_OUT.GET_HISTORY_ALL"),
        (827, "CASH_OUT.CANCEL"), (831, "ROULETTE.GET_DATA"), (841, "PAYMENT.LIST"), (842, "PAYMENT.SMS_PLUS"),
        (843, "PAYMENT.SMS_PLUS_EX"), (844, "PAYMENT.LIST_EX"), (851, "RECHARGE_BY_SC_EX"), (861, "UTIL.STORE_REVIEW_BYPASS"),
        (862, "UTIL.GET_HEADLINES"), (863, "UTIL.TOP_XOC_DIA_PLAYER"), (865, "UTIL.TOP_GAME_PLAYER"),
        (866, "UTIL.STORE_REVIEW_BYPASS_EX"), (871, "XENG.GET_INFO"), (872, "XENG.GET_GUIDE"), (873, "XENG.GET_HISTORY"),
        (874, "XENG.START"), (875, "XENG.END"), (891, "SOCIAL.VALIDATE_FB_SHARING"), (892, "SOCIAL.COMPLETE_FB_SHARING"),
        (893, "GAME.EXIT"), (901, "TAIXIU.GET_INFO"), (902, "TAIXIU.ENTER"), (903, "TAIXIU.EXIT"), (904, "TAIXIU.PREPARE"),
        (905, "TAIXIU.START"), (906, "TAIXIU.SELL_GATE"), (907, "TAIXIU.GAMEOVER"), (908, "TAIXIU.BET"), (909, "TAIXIU.UPDATE_POT"),
        (910, "TAIXIU.REFUND"), (911, "TAIXIU.DIVIDE_CHIP"), (912, "TAIXIU.SHOW_RESULT"), (913, "TAIXIU.TIME_CHANGED"),
        (914, "TAIXIU.REPORT"), (915, "TAIXIU.MATCH_INFO"), (921, "EGGY.GET_INFO"), (922, "EGGY.POT_CHANGED"), (923, "EGGY.START"),
        (924, "EGGY.GET_HISTORY"), (931, "SLOT_MACHINE.GET_INFO"), (932, "SLOT_MACHINE.START"), (933, "SLOT_MACHINE.GET_HISTORY"),
        (934, "SLOT_MACHINE.POT_CHANGED"), (935, "SLOT_MACHINE.GET_INFO_DETAIL"), (936, "SLOT_MACHINE.GLORY_BOARD"),
        (937, "SLOT_MACHINE.GET_POT_ALL"), (940, "SLOT_GOLD_RUSH.GET_INFO"), (941, "SLOT_GOLD_RUSH.START"),
        (942, "SLOT_GOLD_RUSH.GET_HISTORY"), (943, "SLOT_GOLD_RUSH.GET_INFO_DETAIL"), (950, "GOLD_RUSH.START"),
        (951, "RECHARGE_BY_IAP_IOS"), (952, "RECHARGE_BY_IAP_ANDROID"), (953, "RECHARGE_BY_IAP_IOS_LIST"),
        (954, "RECHARGE_BY_IAP_ANDROID_LIST"), (960, "MATCH.HISTORY"), (961, "EVENT.LIST"), (962, "EVENT.DETAIL"),
        (970, "MINIPOKER.GET_INFO"), (971, "MINIPOKER.START"), (980, "CAOTHAP.GET_INFO"), (981, "CAOTHAP.START"),
        (982, "CAOTHAP.END_GAME"), (990, "MINIGAME.GET_POT_ALL"), (991, "MINIGAME.POT_CHANGED"), (992, "BONUS_BUTTON.SHOW"),
        (1001, "XENGFULL.START"), (1002, "XENGFULL.TAIXIU_START"), (1010, "MINIGAME.LUCKY_STATUS"), (1011, "MINIGAME.LUCKY_START"),
        (1020, "LOGIN_NOW"), (1021, "LOGIN_NOW.CAPTCHA"), (1022, "LOGIN_CAPTCHA.SUCCESS"), (1030, "KEOHOLO.GET_INFO"),
        (1031, "KEOHOLO.START"), (1032, "KEOHOLO.HISTORY"), (1033, "KEOHOLO.GLORY_BOARD"), (1050, "PIGS.GET_INFO"), (1051, "PIGS.START"),
        (1052, "PIGS.GET_HISTORY"), (1053, "PIGS.GLORY_BOARD"), (1054, "PIGS.COMPLETED"), (1060, "BAUCUA.GET_INFO"),
        (1061, "BAUCUA.ENTER"), (1062, "BAUCUA.EXIT"), (1063, "BAUCUA.BET"), (1064, "BAUCUA.REPORT"), (1065, "BAUCUA.PREPARE"),
        (1066, "BAUCUA.START"), (1067, "BAUCUA.COMPLETED"), (1068, "BAUCUA.SHOW_RESULT"), (1069, "BAUCUA.DIVIDE_CHIP"),
        (1070, "BAUCUA.GAMEOVER"), (1071, "BAUCUA.UPDATE_POT"), (1080, "RIDERIR.GET_INFO"), (1081, "RIDERIR.START"),
        (1082, "RIDERIR.GET_HISTORY"), (1083, "RIDERIR.GET_INFO_DETAIL"), (1084, "RIDERIR.GLORY_BOARD"), (1085, "RIDERIR.RUSH"),
        (1090, "GUMMY.GET_INFO"), (1091, "GUMMY.START"), (1092, "GUMMY.GET_HISTORY"), (1093, "GUMMY.GLORY_BOARD"),
        (1101, "XBOX.GET_INFO"), (1102, "XBOX.START"), (1104, "REDBLACK.START"), (1105, "DROPBALL.GET_INFO"), (1106, "DROPBALL.START"),
        (1107, "DROPBALL.SHOWUP"), (1108, "REDBLACK.SHOWUP"), (1109, "XBOX.SHOWUP"), (1111, "EGYPT.GET_INFO"), (1112, "EGYPT.START"),
        (1113, "EGYPT.GET_HISTORY"), (1114, "EGYPT.GET_INFO_DETAIL"), (1115, "EGYPT.GLORY_BOARD"), (1116, "69C.GET_INFO"),
        (1117, "69C.START"), (1118, "69C.GET_HISTORY"), (1119, "69C.GET_INFO_DETAIL"), (1120, "69C.GLORY_BOARD"), (1121, "XPOT.INFO"),
        (1122, "IP_LOOKUP.URL"), (1123, "LOST_PWD.URL"), (1124, "APP.NEW_VERSION"), (1125, "APP.MAINTAIN"),
    ];

    /// <summary>
    /// Names are compared exactly, including case: "BET" is found, "bet" is not. Two names may
    /// share a number.
    /// </summary>
    private readonly FrozenDictionary<string, int> numbersByName;
    /// <summary>
    /// Derived from the same entries as numbersByName, but it can hold fewer of them, because a
    /// number leads back to a single name.
    /// </summary>
    private readonly FrozenDictionary<int, string> namesByNumber;

    /// <summary>
    /// Null means no extra commands and gives the same content as Standard. The entries are read
    /// once, here, so later changes to the caller's collection have no effect on this table.
    /// </summary>
    public CommandTable(IEnumerable<KeyValuePair<string, int>>? extraCommands = null)
    {
        // A fresh dictionary for each table, so that the extra commands of one table do not leak
        // into the shared list or into another table.
        Dictionary<string, int> numbers = standardCommands.ToDictionary(static pair => pair.Name, static pair => pair.Number);
        // Entries are applied in order, so if a name occurs twice, the last number wins.
        foreach ((string name, int number) in extraCommands ?? [])
        {
            // Assigning through the indexer covers both cases, where Add would throw for an
            // existing name. With ("BET", 700), GetNumber("BET") returns 700 and GetName(501)
            // returns "#501", because the old number is dropped.
            numbers[name] = number; // the server may use another number for a standard command
        }

        numbersByName = numbers.ToFrozenDictionary();
        // An extra command can take a number that is already in use, and ToFrozenDictionary with
        // selectors throws on a repeated key, so DistinctBy first keeps one entry per number. With
        // ("BET", 502), both "BET" and "PLAY" are sent as 502, but GetName(502) returns just one
        // of them: the first that the dictionary enumerates, in practice "BET", which was inserted
        // earlier.
        namesByNumber = numbers.DistinctBy(static pair => pair.Value).ToFrozenDictionary(static pair => pair.Value, static pair => pair.Key);
    }

    /// <summary>
    /// One shared instance without extra commands. It does not reflect numbers from the settings,
    /// so code that must agree with a configured server needs the table built with them.
    /// </summary>
    public static CommandTable Standard { get; } = new();

    /// <summary>
    /// Includes the extra commands. The order is that of the frozen dictionary, so callers should
    /// not expect the names sorted or in the order of the list above.
    /// </summary>
    public IEnumerable<string> Names => numbersByName.Keys;

    /// <summary>Returns a command's number. Throws if the table does not contain the command.</summary>
    public int GetNumber(string name) => numbersByName.TryGetValue(name, out int number)
        ? number
        : throw new KeyNotFoundException($"There is no command '{name}'. Commands can be added under Commands in the settings.");

    /// <summary>
    /// Lets a caller test for an optional command first, instead of catching the exception from
    /// GetNumber.
    /// </summary>
    public bool Has(string name) => numbersByName.ContainsKey(name);

    /// <summary>Returns a command's name, or "#" and the number if the table does not contain the command.</summary>
    public string GetName(int number) => namesByNumber.GetValueOrDefault(number) ?? $"#{number}";
}
