/*
 * Changes settings in a running game and checks what the player notices: captions, frame rate,
 * sound, reminders. The steps handed to WholeGame.Play run one after another, each as a start of
 * its own, so the later one shows what was kept. Seen turns the effect of a setting into a word,
 * Switch flips the setting by a command, and Tap goes through the pointer like a player. They work
 * on the running game, so time has to be turned between a change and a look. The letter to support
 * is read back from the clipboard, and its short system name is checked without a game.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class SettingsTests
{
    [Fact]
    public void Who_begins_can_silence_the_music_and_choose_his_language() => WholeGame.Play(
        [
            static game =>
            {
                Tap("Settings");
                Tap("English");
                Assert.NotNull(ScreenLayers.Find("Einstellungen")); // the page that is open, too
                // Found by its German caption, so this step also needs the new language. The tap
                // lands 330 to the right of the caption's middle, at the same height.
                Tap("Musik", 330);
                Assert.False(game.Get<GamePropertiesModel>().Get(SoundGameProperties.Music));
            },
            static game => Assert.Equal(("DE", false), (LocalizationService.SelectedLang, game.Get<GamePropertiesModel>().Get(SoundGameProperties.Music))),
        ],
        content: "");

    /// <summary>
    /// Each row gives the setting, what Seen says before the switch and what it says after it.
    /// BatterySave, for example, takes the frame rate from 60 to 30.
    /// </summary>
    [Theory]
    [InlineData("HighQuality", "True", "False")]
    [InlineData("BatterySave", "60", "30")]
    [InlineData("FrameRateCounter", "", "60")]
    [InlineData("Sound", "heard", "silent")]
    [InlineData("Music", "heard", "silent")]
    [InlineData("PushNotifications", "reminded", "left alone")]
    public void What_is_switched_follows_at_once_and_after_a_restart(string property, string usual, string changed) => WholeGame.Play(
        [
            game =>
            {
                Assert.Equal(usual, Seen(property));
                Switch(game, property);
                Assert.Equal(changed, Seen(property));
                // Saved by hand, so that the second start has the change to load. There it is
                // looked at before it is switched back.
                game.App.UserDataService.SaveUserData();
            },
            game =>
            {
                Turn(60);
                Assert.Equal(changed, Seen(property));
                Switch(game, property);
                Assert.Equal(usual, Seen(property));
            },
        ],
        content: "");

    [Fact]
    public void Who_has_no_program_for_letters_takes_his_along() => WholeGame.Play([static game =>
    {
        using var log = new LogCapture();
        game.Get<World>().InitiateFlow(new SupportPopupFlow()).Forget();
        Turn(30);
        Tap("Message");
        Input.Typed("Help me!");
        // The key stays down for one frame, so that the game can see it. It breaks the line: the
        // copied letter reads "Help me!", then "It hides." on a line of its own.
        Input.KeyDown(KeyCode.Enter);
        Turn();
        Input.KeyUp(KeyCode.Enter);
        Input.Typed("It hides.");
        Turn();
        Tap("Copy");
        Assert.StartsWith($"support@example.com\n{SupportLetter.Subject}\n\nHelp me!\nIt hides.\n---", Host.Clipboard, StringComparison.Ordinal);
        Assert.Contains($"Player ID: {CouponsManager.Instance.GetInstallationId()}\nCurrent Level: 1\nApp Version: {Host.Version}\n", Host.Clipboard, StringComparison.Ordinal);
        // Neither the player's words nor the address may get into the log. The capture starts
        // before the flow, so it hears the whole way of the letter.
        Assert.DoesNotContain(log.Messages, static message => message.Contains("Help", StringComparison.Ordinal) || message.Contains("support@", StringComparison.Ordinal));
    }], content: "");

    [Theory]
    [InlineData("Android OS 14 / API-34 (UP1A.231005)", "Android 14 (API 34)")]
    [InlineData("Android OS 14", "Android OS 14")]
    [InlineData("iPhone OS 17.2", "iOS 17.2")]
    [InlineData("Debian GNU/Linux 13", "Debian GNU/Linux 13")]
    public void Letters_name_the_system_shortly(string system, string shown) => Assert.Equal(shown, SupportLetter.ShortSystem(system));

    /// <summary>
    /// Gives the effect rather than the stored value, in the words the theory's rows use. The frame
    /// counter falls to the last case: it is found by its caption "60", which holds only while
    /// frames run at that rate.
    /// </summary>
    static string Seen(string property) => property switch
    {
        "HighQuality" => $"{RenderWorld.Current.HasFineLight}",
        "BatterySave" => $"{Frame.Rate}",
        "Sound" => Hear(static () => App.Current!.Container.Get<ISoundEffectService>().PlayOneShot(SoundKeys.Button)) ? "heard" : "silent",
        "Music" => Scenes.Find("Sound Track Source")!.Get<AudioSource>()!.volume > 0.1f ? "heard" : "silent",
        "PushNotifications" => Remind() ? "reminded" : "left alone",
        _ => ScreenLayers.Find("60") is null ? "" : "60",
    };

    /// <summary>
    /// The mixer has to be in use before the sound is played. Then 4410 samples are mixed, and one
    /// that is louder than 0.01 is enough.
    /// </summary>
    static bool Hear(Action play)
    {
        using var life = new LifetimeController();
        var mixer = new SoundMixer();
        mixer.Use(life.Lifetime);
        play();
        var heard = new float[4410];
        mixer.Mix(heard);
        return heard.Any(static sample => Math.Abs(sample) > 0.01f);
    }

    /// <summary>Whether a reminder goes to the machine when the player leaves.</summary>
    static bool Remind()
    {
        var reminders = App.Current!.Container.Get<IGameNotifications>();
        reminders.ScheduleNotification("Return_1", Clock.UtcNow.AddHours(5), null, null);
        reminders.SchedulePendingNotifications();
        // One entry of whatever kind counts. After the switch the file must therefore be free of
        // the reminder that the look before it has left there.
        return new NotificationFile("notifications2.bin").Read().Any();
    }

    static void Switch(WholeGame game, string property)
    {
        // Reads the present value and sets its opposite. The name carries false for the two
        // settings that start switched off and true for the others. Sixty frames follow, in which
        // the effect can arrive.
        game.Get<World>().Execute(new SetBoolGamePropertyCommand(property, !game.Get<GamePropertiesModel>().Get(new BoolGamePropertyName(property, property is not ("BatterySave" or "FrameRateCounter")))));
        Turn(60);
    }

    static void Turn(int frames = 1)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(1 / 60d);
    }

    /// <param name="text">A name or a caption.</param>
    /// <param name="aside">How far to the right of it.</param>
    static void Tap(string text, float aside = 0)
    {
        // Fails with the caption's name, which tells more than a tap that hits nothing.
        var place = ScreenLayers.Find(text) ?? throw new InvalidOperationException($"'{text}' isn't on the screen");
        var point = new Vector2(place.MidX + aside, place.MidY);
        Input.PointerDown(0, point);
        Turn();
        Input.PointerUp(0, point);
        Turn(30);
    }
}
