import type { ChartConfiguration } from 'chart.js';
import type { SegmentValue } from '../../services/orders/product-segments';

/** A tile of the drawing, which asks for its look before it has its data. */
interface Tile {
  raw?: unknown;
}

const DARK = '#13202c';
const LIGHT = '#fff';
const NAME_SIZE = 12;

/** Black or white, whichever can be read on the colour ("#rrggbb"). */
function textOn(color: string): string {
  const [red, green, blue] = [1, 3, 5].map(at => parseInt(color.slice(at, at + 2), 16));
  return red! * 0.299 + green! * 0.587 + blue! * 0.114 > 120 ? DARK : LIGHT;
}

const segmentOf = ({ raw }: Tile): SegmentValue | undefined => (raw as { _data?: SegmentValue } | undefined)?._data;
const colorOf = (tile: Tile): string => segmentOf(tile)?.color ?? LIGHT;

/** Narrow tiles tell the share only. */
function linesOf(tile: Tile): string[] {
  const segment = segmentOf(tile);
  if (!segment) return [];
  const { parent, name, value } = segment;
  const isWide = (tile.raw as { w: number }).w > name.length * NAME_SIZE * 0.6;
  return [parent, isWide ? name : `${Math.round(value)}%`];
}

/** What was sold of each segment, as areas of its colour. */
export function segmentChart(segments: SegmentValue[]): ChartConfiguration {
  const config: ChartConfiguration<'treemap'> = {
    type: 'treemap',
    data: {
      datasets: [
        {
          data: [],
          tree: segments.map(segment => ({ ...segment })),
          key: 'total',
          spacing: 1,
          borderWidth: 0,
          borderRadius: 4,
          backgroundColor: colorOf,
          labels: {
            display: true,
            align: 'left',
            position: 'top',
            overflow: 'hidden',
            color: tile => textOn(colorOf(tile)),
            font: [{ size: 15, weight: 'bold' }, { size: NAME_SIZE }],
            formatter: linesOf,
          },
        },
      ],
    },
    options: {
      plugins: {
        tooltip: {
          displayColors: false,
          callbacks: {
            title: () => '',
            label: tile => `${segmentOf(tile)?.parent} ${segmentOf(tile)?.name}`,
          },
        },
      },
    },
  };
  return config as ChartConfiguration;
}
