import { BehaviorSubject, distinctUntilChanged, map, type Observable } from 'rxjs';

/** Holds one record of facts and tells every change to who follows it. */
export class StateStore<S extends object> {
  private readonly states: BehaviorSubject<S>;

  constructor(initial: S) {
    this.states = new BehaviorSubject(initial);
  }

  get state(): S {
    return this.states.value;
  }

  /** Reads the state of the moment: a subscriber that changed it must not leave the later ones with the older value. */
  select<V>(project: (state: S) => V): Observable<V> {
    return this.states.pipe(
      map(() => project(this.state)),
      distinctUntilChanged(),
    );
  }

  setState(changes: Partial<S>): void {
    this.states.next({ ...this.state, ...changes });
  }
}
