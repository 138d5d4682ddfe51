import { DestroyRef, inject } from '@angular/core';
import { Events, type EventSubscription } from './events';

/** Ends its subscriptions when it is destroyed. */
export abstract class SubscriberBase {
  protected readonly events = inject(Events);
  protected subscribers: EventSubscription[] = [];

  constructor() {
    inject(DestroyRef).onDestroy(() => this.cleanSubscribers());
  }

  cleanSubscribers(): void {
    this.subscribers.forEach(subscriber => subscriber.unsubscribe());
    this.subscribers = [];
  }
}
