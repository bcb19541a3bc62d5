using System.Globalization;

namespace Grellix.Domain;

/// <summary>What the pen friend tells from day to day, and what he writes once the Collector is beaten.</summary>
public sealed class PenFriendStory(MailsModel mails, UnitsModel units)
{
    public const string Id = "PenFriend_", Text = "PEN_FRIEND_", Introduction = Text + "WELCOME", Free = "FREE";
    const string Collector = "collector";

    /// <summary>The first letter that hasn't come.</summary>
    public int Number
    {
        get
        {
            var number = 1;
            while (mails.TryGetByGuid(Id + Say(number), out _)) number++;
            return number;
        }
    }

    /// <summary>The next part of his story. Nothing: all is told.</summary>
    public (string Id, string Title, string Text)? Next
    {
        get
        {
            var number = Say(Number);
            var next = Text + number;
            if (IsKnown(next)) return (number, next + "_TITLE", IsFree && IsKnown($"{next}_{Free}") ? $"{next}_{Free}" : next);
            return IsFree && !mails.TryGetByGuid(Id + Free, out _) ? (Free, $"{Text}{Free}_TITLE", Text + Free) : null;
        }
    }

    bool IsFree => units.TryGet(Collector, out var collector) && collector.WasCaught;

    static bool IsKnown(string text) => LocalizationService.HasKey(text, LocalizationService.LANG_EN);

    static string Say(int number) => number.ToString(CultureInfo.InvariantCulture);
}

public sealed class PenFriendModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<PenFriendStory>();

    public override async Task Install(Resolver resolver) => await resolver.Register<PenFriendStory>().ToAsync<PenFriendStory>();
}
