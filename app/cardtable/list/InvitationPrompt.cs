namespace Korval.CardTable.List;

/// <summary>Asks the player whether they accept an invitation to a table.</summary>
internal sealed class InvitationPrompt : Component
{
    private bool isOpen;

    /// <summary>Whether the player can join a table now.</summary>
    public required Func<bool> CanJoin { get; init; }

    public required Action<BetLevel, Invitation> Accepted { get; init; }

    /// <summary>Shows an invitation instead of an earlier one, unless the player is answering another question.</summary>
    public void Show(Invitation invitation, BetLevel bet)
    {
        // If another question is open, the player's next click is meant for that question. If a message is open, accepting the
        // invitation would close the message before the player has read it.
        int openDialogCount = Host.Panes.OpenPanes
            .Count(static pane => pane.AutoClose == AutoClose.OnScreenChange || pane.HasEnterKeyPriority);
        bool hasOpenQuestion = openDialogCount > (isOpen ? 1 : 0);
        if (hasOpenQuestion)
        {
            return;
        }

        Host.Get<IAppPanels>().showConfirmDialog(
            "Bạn nhận được một lời mời chơi với\n"
                + $"mức cược <color=gold><b>{AppUtil.FormatThousands(bet.Amount)} Gold.</b></color>\nBạn có muốn tham gia không?",
            "Tham gia",
            () =>
            {
                isOpen = false;
                if (IsInScene && CanJoin())
                {
                    Accepted(bet, invitation);
                }
            },
            "Lời mời",
            onDecline: () => isOpen = false,
            declineText: "Từ chối");
        isOpen = true; // set here because showing this invitation declines the previous one, which resets the flag
    }
}
