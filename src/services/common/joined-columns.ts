/** A record read with a join: the joined columns stand beside its own, after the join's alias. */
export type WithJoined<T, Alias extends string, Joined> = T & {
  [Name in keyof Joined & string as Joined[Name] extends (...args: never[]) => unknown ? never : `${Alias}_${Name}`]:
    Joined[Name] | null;
};
