const LANGUAGE = '.settings.language';

/** The dates from which the models of this user are downloaded next. */
export const syncDateEntries = (keys: string[], username: string): string[] =>
  keys.filter(
    key =>
      key.startsWith(`${username}.synchronisation.`) && (key.includes('.date') || key.includes('.quick_sync_date')),
  );

/** Everything that says how far this user's data have come to the device. */
export const syncEntries = (keys: string[], username: string): string[] =>
  keys.filter(key => ['synchronisation.', 'specSynchronisation.'].some(name => key.startsWith(`${username}.${name}`)));

const belongsTo = (key: string, username: string) => key.startsWith(`${username}.`) || key.endsWith(`.${username}`);

/** All entries of this user. Every user has a language, which gives away whose name only contains this one. */
export function entriesOfUser(keys: string[], username: string): string[] {
  const longerNames = keys
    .filter(key => key.endsWith(LANGUAGE))
    .map(key => key.slice(0, -LANGUAGE.length))
    .filter(name => name !== username && belongsTo(name, username));
  return keys.filter(key => belongsTo(key, username) && !longerNames.some(name => belongsTo(key, name)));
}
