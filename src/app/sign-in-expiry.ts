import { Injectable, inject } from '@angular/core';
import { Events } from '../core/events';
import { isSignedOut } from '../core/failure';
import { oneAtATime } from '../core/one-at-a-time';
import { UserService } from '../services/users/user.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { UtilityService } from '../ui/feedback/utility.service';
import { UnsavedInput } from '../ui/unsaved/unsaved-input';

/** Notices that the back end no longer accepts the user's token; his work waits until he has signed in again. */
@Injectable({ providedIn: 'root' })
export class SignInExpiry {
  private readonly events = inject(Events);
  private readonly utility = inject(UtilityService);
  private readonly userService = inject(UserService);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly unsavedInput = inject(UnsavedInput);

  isExpired = false;

  /** Some back ends refuse for reasons of their own: the main one knows. */
  readonly check = oneAtATime(async () => {
    if (this.isExpired) return;
    const error = await this.userService.remoteWhoAmIP().then(
      () => null,
      reason => reason,
    );
    if (!isSignedOut(error)) return;
    this.isExpired = true;
    this.jobQueueService.pause();
    await this.ask();
  });

  readonly ask = oneAtATime(async () => {
    if (!(await this.utility.confirm('authentication.message.expired'))) return;
    if (await this.unsavedInput.mayLeave(true)) this.events.publish('logout:trigger');
  });
}
