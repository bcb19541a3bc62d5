using System.Diagnostics;

namespace Grellix.Framework;

/// <summary>Saves the game when its window is minimised, restored or closed, and whenever the last save is a minute old.</summary>
static class UserDataEvents
{
    const float SECONDS_BETWEEN_SAVES = 60;
    const float SECONDS_TO_FINISH = 5;

    public static void Start<T>(UserDataService<T> service, Lifetime lifetime) where T : UdObject
    {
        var lastCopy = Clock.RealTime;
        var (isToldUnsaved, isAsked) = (false, false);
        WindowEvents.OnPaused(lifetime, _ => service.SaveUserData(isFirstTime: true));
        WindowEvents.OnClosing(lifetime, () =>
        {
            service.SaveUserData();
            if (!UserDataStatics.CannotSave || isAsked) return true; // who closes the window again means it
            isAsked = isToldUnsaved = true;
            Ask().Forget();
            return false;
        });
        WindowEvents.OnQuitting(lifetime, () =>
        {
            service.SaveUserData(isFirstTime: true);
            WaitFor(service.FinishCloudCopy());
        });
        Frame.On(FrameStep.Tasks, lifetime, () =>
        {
            if (UserDataStatics.CannotSave != isToldUnsaved) Tell();
            var isCopyDue = UserDataStatics.RemoteSaveEnabled && UserDataStatics.RemoteSaveTimeInterval > 1
                && Clock.RealTime - lastCopy >= UserDataStatics.RemoteSaveTimeInterval;
            if (!isCopyDue && Clock.RealTime - service.LastSaveTime < SECONDS_BETWEEN_SAVES) return;
            if (isCopyDue) lastCopy = Clock.RealTime;
            service.SaveInBackground(autoSave: true);
        });

        void Tell()
        {
            isToldUnsaved = UserDataStatics.CannotSave;
            if (isToldUnsaved) SaveNotices.TellUnsaved().Forget();
            else SaveNotices.TellSavedAgain();
        }

        async Task Ask()
        {
            if (await SaveNotices.AskToLeaveUnsaved()) WindowEvents.RequestQuit();
            else isAsked = false;
        }
    }

    /// <summary>The cloud answers between frames, so some that take no time have to be turned until it is done.</summary>
    static void WaitFor(Task task)
    {
        for (var waited = Stopwatch.StartNew(); !task.IsCompleted && waited.Elapsed.TotalSeconds < SECONDS_TO_FINISH; Thread.Sleep(5)) Frame.Turn(0);
    }
}
