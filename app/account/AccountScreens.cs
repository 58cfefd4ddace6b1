/*
 * Registers the account screens with the host so that other code can open them through a Door.
 * Each Door gets a callback that calls AccountFrame.Open with a screen name and a factory, and the
 * factory runs only when no open screen has that name. The host must already hold the
 * GameRegistry, the Layers and the ScreenOpener when Add is called.
 */
using Korval.AccountUi.Exchange;
using Korval.AccountUi.Frame;
using Korval.AccountUi.FreeChips;
using Korval.AccountUi.Inbox;
using Korval.AccountUi.Info;
using Korval.AccountUi.Profile;
using Korval.AccountUi.Recharge;
using Korval.AccountUi.Transfer;

namespace Korval.AccountUi;

/// <summary>Adds the account screens: the profile, the inbox, and the screens for getting, spending and transferring Gold.</summary>
public static class AccountScreens
{
    public static void Add(Host host)
    {
        host.Add(new GameFilterOptions(host.Get<GameRegistry>()));
        host.Get<Layers>()[Layer.Windows].Add(new Node("orders", default, host.Add(new OrderSender())));
        ScreenOpener screenOpener = host.Get<ScreenOpener>();
        screenOpener.Add(Door.Profile, () => AccountFrame.Open(host, ProfileController.ScreenName, ProfileController.MakeNode));
        Dictionary<long, string> inboxDrafts = []; // unsent messages are kept while the inbox is closed
        screenOpener.Add(Door.Inbox, () => AccountFrame.Open(host, InboxControl.ScreenName, () => InboxControl.MakeNode(inboxDrafts)));
        screenOpener.Add(Door.Transfer, () => AccountFrame.Open(host, MoneyTransferControl.ScreenName, MoneyTransferControl.MakeNode));
        screenOpener.Add(Door.FreeChips, () => AccountFrame.Open(host, FreeChipControl.ScreenName, FreeChipControl.MakeNode));
        // A lambda is needed here because MakeNode has an optional parameter, so the method itself
        // does not convert to a Func without parameters.
        screenOpener.Add(Door.Recharge, () => AccountFrame.Open(host, ReChargeControl.ScreenName, static () => ReChargeControl.MakeNode()));
        screenOpener.Add(Door.Exchange, () => AccountFrame.Open(host, ExchangeControl.ScreenName, ExchangeControl.MakeNode));
        screenOpener.Add(Door.GiftCode, () =>
        {
            AccountFrame.Open(host, ReChargeControl.ScreenName, static () => ReChargeControl.MakeNode(startWithGiftCodeTab: true));
            Node windows = host.Get<Layers>()[Layer.Windows];
            // The screen can be missing here, because AccountFrame.Open adds it only after the
            // covered screen has slid out; the factory argument then selects the tab. If the
            // screen was already open, the factory did not run and the call below switches the
            // tab.
            Node? rechargeScreen = windows.Children.LastOrDefault(static screen => screen.Name == ReChargeControl.ScreenName);
            rechargeScreen?.Get<ReChargeControl>().OpenGiftCodeTab();
        });
    }

    /// <summary>Opens the screen on which players change their avatar and see their latest matches.</summary>
    internal static void OpenPlayerInfo(Host host) => AccountFrame.Open(host, PlayerInfoControl.ScreenName, PlayerInfoControl.MakeNode);
}
