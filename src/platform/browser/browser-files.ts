import { Injectable } from '@angular/core';
import { createStore, del, get, set } from 'idb-keyval';
import { DeviceFiles } from '../device-files';

/** Files by path in IndexedDB; a directory is no more than the beginning of a path. */
@Injectable()
export class BrowserFiles extends DeviceFiles {
  private readonly store = createStore('files', 'files');
  private readonly urls = new Map<string, string>();

  async dataDirectory(): Promise<string> {
    return 'file:///data/';
  }

  async exists(path: string): Promise<boolean> {
    return (await get(path, this.store)) !== undefined;
  }

  async copy(from: string, to: string): Promise<void> {
    await this.write(to, await this.read(from));
  }

  async move(from: string, to: string): Promise<void> {
    if (from === to) return;
    await this.copy(from, to);
    await this.remove(from);
  }

  async write(path: string, content: Blob): Promise<void> {
    await set(path, content, this.store);
    this.forgetUrl(path);
  }

  async read(path: string): Promise<Blob> {
    const content = await get<Blob>(path, this.store);
    if (!content) throw new Error(`There is no file ${path}`);
    return content;
  }

  async remove(path: string): Promise<boolean> {
    const existed = await this.exists(path);
    await del(path, this.store);
    this.forgetUrl(path);
    return existed;
  }

  async toWebUrl(path: string): Promise<string> {
    const content = await this.read(path);
    const url = this.urls.get(path) ?? URL.createObjectURL(content);
    this.urls.set(path, url);
    return url;
  }

  private forgetUrl(path: string): void {
    URL.revokeObjectURL(this.urls.get(path) ?? '');
    this.urls.delete(path);
  }
}
