import { crc32, deflateSync } from 'node:zlib';

type Colour = [red: number, green: number, blue: number];

const WIDTH = 960;
const HEIGHT = 640;
const WINDOW_WIDTH = 110;
const DOOR_WIDTH = 150;
const GLASS: Colour = [150, 176, 190];
const WOOD: Colour = [96, 74, 58];

/** A facade in one colour above a plinth in a second one; `door` is where the door stands, from 0 to 1. */
export function picture(wall: Colour, plinth: Colour, door: number): Uint8Array {
  const left = Math.round(60 + door * (WIDTH - DOOR_WIDTH - 120));
  const isWindow = (x: number) => x % 240 >= 65 && x % 240 < 65 + WINDOW_WIDTH;
  const isDoor = (x: number) => x >= left && x < left + DOOR_WIDTH;
  const bare = line(() => wall);
  const windows = line(x => (isWindow(x) ? GLASS : wall));
  const entrance = line(x => (isDoor(x) ? WOOD : wall));
  const base = line(x => (isDoor(x) ? WOOD : plinth));
  const lineAt = (y: number) => (y >= 560 ? base : y >= 330 ? entrance : y >= 80 && y < 240 ? windows : bare);
  const pixels = Buffer.concat(Array.from({ length: HEIGHT }, (_, y) => lineAt(y)));
  const header = Buffer.alloc(13);
  header.writeUInt32BE(WIDTH, 0);
  header.writeUInt32BE(HEIGHT, 4);
  header.set([8, 2], 8);
  const signature = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
  return Buffer.concat([
    signature,
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(pixels)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/** One row of pixels, behind the byte that says that it is not filtered. */
function line(colourAt: (x: number) => Colour): Buffer {
  return Buffer.from([0, ...Array.from({ length: WIDTH }, (_, x) => colourAt(x)).flat()]);
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}
