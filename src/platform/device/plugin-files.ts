import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { DeviceFiles } from '../device-files';

const load = () => import('@capacitor/filesystem');

function toBase64(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve((reader.result as string).split(',')[1] ?? '');
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}

@Injectable()
export class PluginFiles extends DeviceFiles {
  /** Asked each time: an update of the app can move it. */
  async dataDirectory(): Promise<string> {
    const { Directory, Filesystem } = await load();
    const { uri } = await Filesystem.getUri({ path: '', directory: Directory.Data });
    return uri.endsWith('/') ? uri : `${uri}/`;
  }

  async exists(path: string): Promise<boolean> {
    const { Filesystem } = await load();
    return Filesystem.stat({ path }).then(
      () => true,
      () => false,
    );
  }

  async copy(from: string, to: string): Promise<void> {
    const { Filesystem } = await load();
    await Filesystem.copy({ from, to });
  }

  async move(from: string, to: string): Promise<void> {
    const { Filesystem } = await load();
    await Filesystem.rename({ from, to });
  }

  async write(path: string, content: Blob): Promise<void> {
    const { Filesystem } = await load();
    await Filesystem.writeFile({ path, data: await toBase64(content), recursive: true });
  }

  async read(path: string): Promise<Blob> {
    const response = await fetch(await this.toWebUrl(path));
    if (!response.ok) throw new Error(`There is no file ${path}`);
    return response.blob();
  }

  async remove(path: string): Promise<boolean> {
    if (!(await this.exists(path))) return false;
    const { Filesystem } = await load();
    await Filesystem.deleteFile({ path });
    return true;
  }

  async toWebUrl(path: string): Promise<string> {
    return Capacitor.convertFileSrc(path);
  }
}
