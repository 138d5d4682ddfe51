import { from, type Observable } from 'rxjs';

/** The stream form of an operation: it has already begun, delivers its one result and completes. */
export const streamOf = <T>(result: Promise<T>): Observable<T> => from(result);
