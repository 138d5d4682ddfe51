import { ErrorHandler, Injectable, inject } from '@angular/core';
import type { EventName, EventPayloads } from './event-payloads';

export interface EventSubscription {
  unsubscribe(): void;
}

type Handler = (payload: never) => void;

/** What may be absent may be left out. */
type Carried<P> = undefined extends P ? [payload?: P] : [payload: P];

interface Entry {
  handler: Handler;
  active: boolean;
}

/** The app's one event bus: synchronous, in order of subscription, without memory. */
@Injectable({ providedIn: 'root' })
export class Events {
  private readonly errorHandler = inject(ErrorHandler);
  private readonly channels = new Map<EventName, Entry[]>();

  subscribe<N extends EventName>(name: N, handler: (payload: EventPayloads[N]) => void): EventSubscription {
    const entry: Entry = { handler: handler as Handler, active: true };
    this.channels.set(name, [...(this.channels.get(name) ?? []), entry]);
    return {
      unsubscribe: () => {
        entry.active = false;
        const left = this.channels.get(name)?.filter(other => other !== entry);
        if (left) this.channels.set(name, left);
      },
    };
  }

  publish<N extends EventName>(name: N, ...[payload]: Carried<EventPayloads[N]>): void {
    for (const entry of this.channels.get(name) ?? []) {
      if (entry.active) this.deliver(entry, payload);
    }
  }

  destroy(name: EventName): void {
    this.channels.get(name)?.forEach(entry => (entry.active = false));
    this.channels.delete(name);
  }

  /** A failing handler, asynchronous ones included, must not keep the others from hearing the event. */
  private deliver({ handler }: Entry, payload: unknown): void {
    try {
      const result: unknown = (handler as (payload: unknown) => unknown)(payload);
      if (result instanceof Promise) result.catch(error => this.errorHandler.handleError(error));
    } catch (error) {
      this.errorHandler.handleError(error);
    }
  }
}
