export const STORAGE_FULL = 'message.error.storageFull';

/** The words of SQLite, of browsers and of devices. */
const FULL = /disk is full|disk I\/O error|QuotaExceeded|No space|ENOSPC|out of space/i;

export const isStorageFull = (error: unknown): boolean => {
  const { name, message } = (error ?? {}) as Partial<Error>;
  return FULL.test(`${name} ${message}`);
};
