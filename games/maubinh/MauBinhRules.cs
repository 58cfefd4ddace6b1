using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The rules, each with its cards.</summary>
internal static class MauBinhRules
{
    public static Node Make() => RulesLook.Make("Mậu Binh", CardDeck.Playing,
        new RulePage("Cách chơi",
            new Rule("Ba chi", "Xếp 13 lá thành ba chi: chi 1 và chi 2 có năm lá, chi 3 có ba lá.")));
}
