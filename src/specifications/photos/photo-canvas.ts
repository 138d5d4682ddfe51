import { signal } from '@angular/core';
import Konva from 'konva/lib/Core';
import { Arrow } from 'konva/lib/shapes/Arrow';
import { Ellipse } from 'konva/lib/shapes/Ellipse';
import { Image as Picture } from 'konva/lib/shapes/Image';
import { Rect } from 'konva/lib/shapes/Rect';
import { Transformer } from 'konva/lib/shapes/Transformer';

export type ShapeKind = 'rectangle' | 'circle' | 'arrow';
export type ColourMode = 'fill' | 'stroke';
export type Colours = Record<ColourMode, string>;

export const TRANSPARENT = 'rgba(0,0,0,0)';
const QUALITY = 0.7;
const JPEG = 'data:image/jpeg';
const HANDLE = 25;

/** A shape that was pulled takes the new size. Scaled, its line would grow with it, and the head of an arrow. */
function resize(shape: Konva.Shape): void {
  const { x, y } = shape.scale();
  if (shape instanceof Arrow) shape.points(shape.points().map(value => value * x));
  else shape.size({ width: shape.width() * x, height: shape.height() * y });
  shape.scale({ x: 1, y: 1 });
}

/**
 * A photo on which shapes are drawn. They are held in pixels of the photo, so they stay where they belong when the photo
 * takes another size on the screen.
 */
export class PhotoCanvas {
  readonly hasSelection = signal(false);
  private readonly stage: Konva.Stage;
  private readonly layer = new Konva.Layer();
  private readonly photo: Konva.Group;
  private readonly handles = new Transformer({
    anchorSize: HANDLE,
    anchorCornerRadius: HANDLE,
    ignoreStroke: true,
    keepRatio: false,
  });

  constructor(
    private readonly container: HTMLDivElement,
    private readonly image: HTMLImageElement,
  ) {
    const { naturalWidth: width, naturalHeight: height } = image;
    this.photo = new Konva.Group({ clip: { x: 0, y: 0, width, height } });
    this.photo.add(new Picture({ image, listening: false }));
    this.layer.add(this.photo);
    this.stage = new Konva.Stage({ container, width: 1, height: 1 });
    this.stage.add(this.layer, new Konva.Layer().add(this.handles));
    this.stage.on('pointerdown', ({ target }) => {
      if (target === this.stage) this.select(null);
      else if (target.getLayer() === this.layer) this.select(target);
    });
    this.fit();
  }

  get hasShapes(): boolean {
    return this.photo.children.length > 1;
  }

  /** As large as the container allows, in its middle. */
  fit(): void {
    const { clientWidth: width, clientHeight: height } = this.container;
    // A keyboard may cover all of it.
    if (!width || !height) return;
    const { naturalWidth, naturalHeight } = this.image;
    const scale = Math.min(width / naturalWidth, height / naturalHeight);
    this.stage.size({ width, height });
    this.photo.scale({ x: scale, y: scale });
    this.photo.position({ x: (width - naturalWidth * scale) / 2, y: (height - naturalHeight * scale) / 2 });
    this.handles.forceUpdate();
  }

  /** In the middle of the photo, where all of its handles can be reached. */
  add(kind: ShapeKind, { fill, stroke }: Colours): void {
    const { width, height } = this.photo.clip();
    const pixel = 1 / this.photo.scaleX();
    const size = (wanted: number) => Math.min(wanted * pixel, width * 0.6, height * 0.6);
    const place = { x: width / 2, y: height / 2, strokeWidth: 3 * pixel, draggable: true };
    if (kind === 'rectangle') {
      const [wide, high] = [size(300), size(240)];
      const corner = { x: (width - wide) / 2, y: (height - high) / 2 };
      this.show(new Rect({ ...place, ...corner, width: wide, height: high, fill, stroke }));
    } else if (kind === 'circle') {
      const radius = size(260) / 2;
      this.show(new Ellipse({ ...place, radiusX: radius, radiusY: radius, fill, stroke }));
    } else {
      const colour = stroke === TRANSPARENT ? 'black' : stroke;
      const head = { pointerLength: 20 * pixel, pointerWidth: 20 * pixel };
      const points = [-size(160) / 2, 0, size(160) / 2, 0];
      this.show(new Arrow({ ...place, ...head, points, fill: colour, stroke: colour }));
    }
  }

  recolour(mode: ColourMode, colour: string): void {
    const [shape] = this.handles.nodes() as Konva.Shape[];
    if (!shape) return;
    if (shape instanceof Arrow) shape.setAttrs({ fill: colour, stroke: colour });
    else shape.setAttr(mode, colour);
  }

  removeSelected(): void {
    this.handles.nodes().forEach(shape => shape.destroy());
    this.select(null);
  }

  /** Photo and shapes in the photo's full size. */
  toJpeg(): string {
    const { width, height } = this.photo.clip();
    const scale = this.photo.scaleX();
    const url = this.layer.toDataURL({
      ...this.photo.position(),
      // The half pixel keeps the division from losing a whole one.
      width: (width + 0.5) * scale,
      height: (height + 0.5) * scale,
      pixelRatio: 1 / scale,
      mimeType: JPEG.slice('data:'.length),
      quality: QUALITY,
    });
    // A canvas that is too large for the device gives nothing, and no error.
    if (!url.startsWith(JPEG)) throw new Error(`No picture of ${width} by ${height} pixels could be made`);
    return url;
  }

  destroy(): void {
    this.stage.destroy();
  }

  private show(shape: Konva.Shape): void {
    shape.on('transform', () => resize(shape));
    this.photo.add(shape);
    this.select(shape);
  }

  private select(shape: Konva.Node | null): void {
    const isArrow = shape instanceof Arrow;
    this.handles.nodes(shape ? [shape] : []);
    // Beside the arrow's head, which they would hide.
    this.handles.padding(isArrow ? HANDLE / 2 : 0);
    this.handles.enabledAnchors(isArrow ? ['middle-left', 'middle-right'] : undefined!);
    this.hasSelection.set(!!shape);
  }
}
