/*
 * Replaces the device in tests with doubles that keep their state in memory or give fixed answers.
 * provideTestPlatform() binds them to the abstract classes, so code under test gets them through
 * Angular's injector. Each call builds new doubles, so files and network state do not pass from
 * one call to the next; only a storage or SQL store that the caller hands in can be shared.
 */
import type { Provider } from '@angular/core';
import { Subject } from 'rxjs';
import { FetchFileTransfer } from './browser/fetch-file-transfer';
import { DeviceFiles } from './device-files';
import { type DeviceDetails, DeviceInformation } from './device-information';
import { FileTransfer } from './file-transfer';
import { FetchHttpClient, NativeHttpClient } from './http-client';
import { KeepAwake } from './keep-awake';
import { KeyValueStorage, MemoryStorage } from './key-value-storage';
import { Network } from './network';
import { NodeSqlStore } from './sqlite/node-sql-store';
import { SqlStore } from './sqlite/sql-store';

export class TestNetwork extends Network {
  /**
   * A plain Subject: who subscribes later is not told the current state and has to read `online`.
   */
  readonly changes = new Subject<boolean>();
  private connected = true;

  get online(): boolean {
    return this.connected;
  }

  set online(connected: boolean) {
    // Stored before it is announced, so a subscriber that reads `online` sees the new value.
    // Setting the same value again is announced too.
    this.connected = connected;
    this.changes.next(connected);
  }
}

export class TestDevice extends DeviceInformation {
  platform: DeviceInformation['platform'] = 'android';
  isTablet = false;

  /**
   * The default also replaces an explicit undefined, so provideTestPlatform() can pass on a
   * version that was not given.
   */
  constructor(public version = '1.0.0') {
    super();
  }

  async ready(): Promise<void> {}

  async appName(): Promise<string> {
    return 'Test';
  }

  async appVersion(): Promise<string> {
    return this.version;
  }

  async details(): Promise<DeviceDetails> {
    return { platform: this.platform, model: 'Test', uuid: 'test-device', osVersion: '1', isVirtual: true };
  }
}

export class TestKeepAwake extends KeepAwake {
  async keepAwake(): Promise<void> {}
  async allowSleepAgain(): Promise<void> {}
}

export class MemoryFiles extends DeviceFiles {
  /**
   * Keyed by the path exactly as given; there are no folders, and two spellings of a path are two
   * files.
   */
  readonly contents = new Map<string, Blob>();

  async dataDirectory(): Promise<string> {
    return 'file:///data/';
  }

  async exists(path: string): Promise<boolean> {
    return this.contents.has(path);
  }

  async copy(from: string, to: string): Promise<void> {
    // Replaces a file at the target. If the source is missing, read() throws first and the target
    // stays as it was.
    this.contents.set(to, await this.read(from));
  }

  async move(from: string, to: string): Promise<void> {
    const content = await this.read(from);
    // Deleting before setting matters when both paths are equal: the other way round the file
    // would be lost.
    this.contents.delete(from);
    this.contents.set(to, content);
  }

  async write(path: string, content: Blob): Promise<void> {
    this.contents.set(path, content);
  }

  async read(path: string): Promise<Blob> {
    const content = this.contents.get(path);
    if (!content) throw new Error(`There is no file ${path}`);
    return content;
  }

  async remove(path: string): Promise<boolean> {
    // A missing file gives false here, while read(), copy() and move() reject.
    return this.contents.delete(path);
  }

  async toWebUrl(path: string): Promise<string> {
    // The URL keeps the content in memory until it is revoked, which is up to the caller.
    return URL.createObjectURL(await this.read(path));
  }
}

export interface TestPlatformOptions {
  storage?: KeyValueStorage;
  sqlStore?: SqlStore;
  version?: string;
}

/** What the engine needs of the platform, in plain Node. */
export function provideTestPlatform({ storage, sqlStore, version }: TestPlatformOptions = {}): Provider[] {
  // Values under `useValue` are built at this call, outside any injection context. The file
  // transfer has a factory, so it is built when first injected, and inside such a context.
  return [
    { provide: KeyValueStorage, useValue: storage ?? new MemoryStorage() },
    { provide: SqlStore, useValue: sqlStore ?? new NodeSqlStore() },
    { provide: NativeHttpClient, useValue: new FetchHttpClient() },
    { provide: Network, useValue: new TestNetwork() },
    { provide: DeviceInformation, useValue: new TestDevice(version) },
    { provide: KeepAwake, useValue: new TestKeepAwake() },
    { provide: DeviceFiles, useValue: new MemoryFiles() },
    { provide: FileTransfer, useFactory: () => new FetchFileTransfer() },
  ];
}
