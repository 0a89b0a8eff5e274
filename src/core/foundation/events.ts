/** What features tell each other over `Application.eventBus` without knowing who listens. */

/** Shows a tab of the home shell, by its tab index. */
export class BottomNavTo {
  constructor(readonly tabIndex: number) {}
}

/** The list in sight loads anew. */
export class PullToRefreshPage {}

/** The long-video home loads its channels anew. */
export class RefreshChannelTabsEvent {}

/** The AI drama home loads its channel anew. */
export class AiDramaRefreshEvent {}

/** Videos that play inside a list pause. */
export class StopPlayLongVideoEvent {}

/** The live page's web app shows or hides the bottom bar. */
export class LiveTabVisibilityEvent {
  constructor(readonly visible: boolean) {}
}

/** Leads the live page's web app a step back, out of a room. */
export class LiveBackEvent {}

/** A dialog has opened or closed over the live page. */
export class LiveIframePointerBlockEvent {}

/** The service has signed this device out: -6 because the account is in use elsewhere, -7 because it is banned. */
export class LoginOutEvent {
  constructor(readonly code: number) {}
}

/** Stops the upload of this file. */
export class StopUploadFileEvent {
  constructor(readonly path: string) {}
}

/** The signed-in person has another avatar, or one under review. */
export class UpdateAvatarEvent {}

/** Ends the stream of a ticket's chat. */
export class CancelIMEvent {}

/** Ends the answer that an AI companion is writing. */
export class CancelAIChatEvent {}

/** The phone has put the client in front or away. */
export class AppLifecycleChangedEvent {}
