using Korval.AccountUi.Frame;

namespace Korval.AccountUi.Recharge;

/// <summary>A prepaid phone card, and the Gold that players get for it.</summary>
internal sealed record PhoneCard(int FaceValue, int GoldAmount)
{
    public string FaceValueText => FaceValue % 1_000 == 0 ? $"{FaceValue / 1_000}K" : AppUtil.FormatThousands(FaceValue);
}

/// <summary>A mobile network, with the allowed lengths of the code and the serial number on its cards.</summary>
internal sealed record PhoneCardNetwork(
    string Code, string Name, int MinCodeLength, int MaxCodeLength, int MinSerialLength, int MaxSerialLength) : MobileNetwork(Code, Name)
{
    public static PhoneCardNetwork Read(IncomingMessage row)
    {
        PhoneCardNetwork network = new(row.ReadAsciiString(), row.ReadString(), row.ReadByte(), row.ReadByte(), row.ReadByte(), row.ReadByte());
        row.ReadByte();
        return network;
    }

    public bool AcceptsCode(string code) => code.Length >= MinCodeLength && code.Length <= MaxCodeLength;
    public bool AcceptsSerial(string serial) => serial.Length >= MinSerialLength && serial.Length <= MaxSerialLength;
}

/// <summary>The prepaid phone cards that the server accepts now.</summary>
/// <param name="Note">Information that players should read before they send a card.</param>
internal sealed record AcceptedPhoneCards(IReadOnlyList<PhoneCard> Cards, IReadOnlyList<PhoneCardNetwork> Networks, string Note)
{
    public static OutgoingRequest ListRequest => new OutgoingRequest("GET_SC_RECHARGE_DATA").WriteAsciiString(AppUtil.PlatformTag);

    public static AcceptedPhoneCards Read(IncomingMessage reply) => new(
        [.. reply.ReadList(static row => new PhoneCard(row.ReadInt(), row.ReadInt())).DistinctBy(static card => card.FaceValue)],
        [.. reply.ReadList(PhoneCardNetwork.Read).DistinctBy(static network => network.Code)],
        reply.ReadString());
}
