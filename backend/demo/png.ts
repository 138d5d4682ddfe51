import { crc32, deflateSync } from 'node:zlib';

type Colour = [red: number, green: number, blue: number];

const WIDTH = 120;
const HEIGHT = 80;

/** A wall in one colour above a band of a second one; `door` is where the door stands, from 0 to 1. */
export function picture(wall: Colour, band: Colour, door: number): Uint8Array {
  const pixels = Buffer.alloc(HEIGHT * (1 + WIDTH * 3));
  const left = Math.round(10 + door * 76);
  for (let y = 0; y < HEIGHT; y++) {
    for (let x = 0; x < WIDTH; x++) {
      const isDoor = x >= left && x < left + 22 && y >= 24;
      const colour = isDoor ? ([96, 74, 58] as const) : y < 62 ? wall : band;
      pixels.set(colour, y * (1 + WIDTH * 3) + 1 + x * 3);
    }
  }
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

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}
