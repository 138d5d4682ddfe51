import type { Signal } from '@angular/core';

/** What the parts of a list show and ask: a table read page by page (`SearchListBase`) or rows in memory (`MemoryList`). */
export interface ListSource<T extends object> {
  readonly dataSet: Signal<T[]>;
  /** Rows that match; unknown before the first load. */
  readonly total: Signal<number | undefined>;
  readonly hasMore: Signal<boolean>;
  readonly isLoading: Signal<boolean>;
  readonly hasFailed: Signal<boolean>;
  searchTerm: string;
  onInputSearchTerm(event: Event): Promise<void>;
  loadMoreData(): Promise<void>;
  reload(): Promise<void>;
}

/** A column on tablets; on phones a line of the row's card, whose heading is the first column. */
export interface ListColumn<T> {
  /** Key of the heading. */
  title: string;
  value: (keyof T & string) | ((row: T) => unknown);
  /** The value is a translation key. */
  isKey?: boolean;
  /** Takes the room of this many others. */
  width?: number;
  /** Left out of the cards of phones. */
  tabletOnly?: boolean;
  /** Shows the value as a badge of this colour of the theme. */
  badge?: (row: T) => string;
}

export const keyOf = (row: object): unknown => (row as { uuid?: string }).uuid ?? row;
export const isEmpty = (value: unknown): boolean => value === null || value === undefined || value === '';
