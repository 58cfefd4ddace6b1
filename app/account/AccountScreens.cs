using Korval.AccountUi.Exchange;
using Korval.AccountUi.Frame;
using Korval.AccountUi.FreeChips;
using Korval.AccountUi.Inbox;
using Korval.AccountUi.Info;
using Korval.AccountUi.Profile;
using Korval.AccountUi.Recharge;
using Korval.AccountUi.Transfer;

namespace Korval.AccountUi;

/// <summary>What belongs to the player's account: his profile, his letters, and Gold that comes and goes.</summary>
public static class AccountScreens
{
    public static void Add(Host host)
    {
        host.Add(new GameFilters(host.Get<GameRegistry>()));
        host.Get<Layers>()[Layer.Windows].Add(new Node("orders", default, host.Add(new OrderSender())));
        ScreenOpener doors = host.Get<ScreenOpener>();
        doors.Add(Door.Profile, () => AccountFrame.Open(host, ProfileLook.ScreenName, ProfileLook.Make));
        Dictionary<long, string> begun = []; // letters wait there while the inbox is closed
        doors.Add(Door.Inbox, () => AccountFrame.Open(host, InboxControl.ScreenName, () => InboxControl.Make(begun)));
        doors.Add(Door.Transfer, () => AccountFrame.Open(host, TransferLook.ScreenName, TransferLook.Make));
        doors.Add(Door.FreeChips, () => AccountFrame.Open(host, FreeChipLook.ScreenName, FreeChipLook.Make));
        doors.Add(Door.Recharge, () => AccountFrame.Open(host, ReChargeControl.ScreenName, static () => ReChargeControl.Make()));
        doors.Add(Door.Exchange, () => AccountFrame.Open(host, ExchangeControl.ScreenName, ExchangeControl.Make));
        doors.Add(Door.GiftCode, () =>
        {
            AccountFrame.Open(host, ReChargeControl.ScreenName, static () => ReChargeControl.Make(startWithGift: true));
            host.Get<Layers>()[Layer.Windows].Children.LastOrDefault(static screen => screen.Name == ReChargeControl.ScreenName)?.Get<ReChargeControl>().OpenGiftTab();
        });
    }

    /// <summary>The other screen about the player, with his avatars.</summary>
    internal static void OpenPlayerInfo(Host host) => AccountFrame.Open(host, PlayerInfoLook.ScreenName, PlayerInfoLook.Make);
}
