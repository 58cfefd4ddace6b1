/*
 * Offers the account actions that fit the player's session. MakeNode builds all the buttons once,
 * and Show decides from the session which of them are visible. It then fits the upper two to the
 * width and hides the whole panel if nothing is left, so it has to be called again after the
 * session changes.
 */
using static Korval.Engine.Box;

namespace Korval.AccountUi.Info;

/// <summary>The panel with up to three buttons: for the password, the phone number and for getting Gold.</summary>
internal sealed class AccountActionsPanel : Component
{
    /// <summary>
    /// Two halves and the gap fill the full width: 174 + 14 + 174 = 362.
    /// </summary>
    private const float ButtonWidth = 362, ButtonGap = 14, HalfButtonWidth = (ButtonWidth - ButtonGap) / 2;

    private Node accountButtons = null!;
    private Button changePasswordButton = null!, verifyButton = null!, rechargeButton = null!;

    public static Node MakeNode(Action changePasswordClicked, Action rechargeClicked, out AccountActionsPanel panel)
    {
        // The panel has to exist before the nodes, because the verify button calls its method and
        // the built buttons are stored in its fields.
        panel = new();
        return Ui.Window("ways", OnCanvas(24, 676, 430, 216), "", null,
            new Node("buttons", InParent(34, 26, ButtonWidth, 164), new StackLayout { IsVertical = true, Gap = 18, Align = 0.5f },
                new Node("account", InParent(0, 0, ButtonWidth, 60), new StackLayout { Gap = ButtonGap, Align = 0.5f },
                    Ui.Button("change password", InParent(0, 0, HalfButtonWidth, 60), "Đổi mật khẩu", ButtonColour.Blue,
                        changePasswordClicked, fontSize: 20).AssignTo(out panel.changePasswordButton),
                    Ui.Button("verify", InParent(0, 0, HalfButtonWidth, 60), "Xác thực SĐT", ButtonColour.Blue,
                        panel.VerifyPhone, fontSize: 20).AssignTo(out panel.verifyButton))
                    .AssignTo(out panel.accountButtons),
                Ui.Button("recharge", InParent(0, 0, ButtonWidth, 64), "Nạp Gold", clicked: rechargeClicked, icon: "plus")
                    .AssignTo(out panel.rechargeButton)))
            .With(panel);
    }

    private void VerifyPhone() => Host.Get<ILogin>().DoAuthen(this, verifyButton);

    /// <summary>Shows the buttons that are useful for the player. The panel is hidden if there is none.</summary>
    public void Show(SessionData session)
    {
        changePasswordButton.Node.Active = session.HasPassword;
        // Verifying is offered only while no phone number is known, and not in store review mode,
        // which hides the recharge button too.
        verifyButton.Node.Active = session.phoneNumber.Length == 0 && !session.storeReviewMode;
        rechargeButton.Node.Active = !session.storeReviewMode;
        // The inner row must be decided before the panel, which reads its state in the next step.
        // In store review mode without a password, both end up hidden.
        accountButtons.Active = changePasswordButton.Node.Active || verifyButton.Node.Active;
        Node.Active = accountButtons.Active || rechargeButton.Node.Active;

        // If both buttons are visible, they share the width of the panel.
        bool hasBothButtons = changePasswordButton.Node.Active && verifyButton.Node.Active;
        foreach (Node button in accountButtons.Children)
        {
            button.Width = hasBothButtons ? HalfButtonWidth : ButtonWidth;
            Label label = button.Get<Label>("label");
            label.FontSize = hasBothButtons ? 20 : 24;
            // The label keeps 42 free inside its button: 132 remain in a half button and 320 in a
            // full one.
            label.MaxWidth = button.Width - 42;
        }
    }
}
