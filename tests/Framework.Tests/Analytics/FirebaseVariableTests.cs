/*
 * Checks how a FirebaseVariable turns remote texts into typed values, and which changes it tells.
 * The variables aren't given their source: they find the RemoteValues that the constructor
 * provides to the test app, so this must happen before one is created. Tests set the remote texts
 * first and then create the variables.
 */
namespace Grellix.Framework.Tests;

public class FirebaseVariableTests : IDisposable
{
    readonly TestApp<PurseData> app = new(args => new PurseData(args));
    readonly RemoteValues remote = new();

    public FirebaseVariableTests() => app.Provide<IPylonAnalytics>(remote);

    public void Dispose() => app.Dispose();

    [Fact]
    public void Remote_texts_become_values_or_leave_the_default()
    {
        using var log = new LogCapture();
        // The texts cover spaces around a number and a differently written "true", which are
        // accepted, and "1" as a bool, which isn't.
        remote.Values = new() { ["half"] = "0.5", ["fifteen"] = " 15 ", ["yes"] = "TRUE", ["word"] = "abc", ["one"] = "1", ["empty"] = "" };

        Assert.Equal(0.5f, new FirebaseVariable<float>("half", 7).Value);
        Assert.Equal(15, new FirebaseVariable<int>("fifteen", 7).Value);
        Assert.True(new FirebaseVariable<bool>("yes", false).Value);
        Assert.Equal("abc", new FirebaseVariable<string>("word", "x").Value);
        Assert.Empty(log.Messages);

        Assert.Equal(7, new FirebaseVariable<int>("word", 7).Value);
        Assert.False(new FirebaseVariable<bool>("one", false).Value);
        // One message for each text that couldn't be read. The three cases below come after this
        // count, so only their default value is checked, not what they log.
        Assert.Equal(2, log.Messages.Count());
        Assert.Equal(7, new FirebaseVariable<int>("empty", 7).Value);
        Assert.Equal(7, new FirebaseVariable<int>("", 7).Value);
        Assert.Equal(7, new FirebaseVariable<int>("unreachable", 7).Value);
    }

    [Fact]
    public void Each_assignment_is_told_with_the_value_before()
    {
        remote.Values = new() { ["level"] = "5" };
        var level = new FirebaseVariable<int>("level", 1);
        var told = new List<(int, int)>();
        level.OnValueChangedWithPrevious += (value, previous) => told.Add((value, previous));

        // Assigning the value it already has is told as well, as (5, 5). Reloading and resetting
        // go the same way, with the replaced value in second place.
        level.Value = 5;
        remote.Values["level"] = "8";
        level.ReloadFromFirebase();
        level.ResetToDefault();

        Assert.Equal([(5, 5), (8, 5), (1, 8)], told);
    }

    sealed class RemoteValues : IPylonAnalytics
    {
        public Dictionary<string, string> Values { get; set; } = [];

        /// <summary>
        /// Answers "" for an unknown name and throws for "unreachable", so the tests can tell a
        /// missing value from a failing source.
        /// </summary>
        public string GetStringValue(string variantName) =>
            variantName == "unreachable" ? throw new TimeoutException() : Values.GetValueOrDefault(variantName, "");

        public void LogEvent(string eventName, IReadOnlyDictionary<string, object> parameters) => throw new NotSupportedException();

        public void RegisterFirebaseIdCallback(Action<string> callback) => throw new NotSupportedException();

        public void ReportRVOffered(RvAnalyticData? data) => throw new NotSupportedException();

        public void ReportShopEntered(ShopAnalyticsData data) => throw new NotSupportedException();

        public void ReportIAP(IAPAnalyticsData data) => throw new NotSupportedException();

        public void HandleShopClosed() => throw new NotSupportedException();
    }
}
