import { inject } from '@angular/core';
import { oneAtATime } from '../../core/one-at-a-time';
import { UtilityService } from '../../ui/feedback/utility.service';
import type { Reply } from '../../ui/overlay/reply';

/** "Save" of a dialog: it closes once its input is stored. Should that fail, what was typed stays. */
export function storeAndClose(reply: Reply<void>, store: () => unknown): () => Promise<void> {
  const utility = inject(UtilityService);
  return oneAtATime(async () => {
    try {
      await store();
      await reply.answer();
    } catch (error) {
      await utility.handleError(error);
    }
  });
}
