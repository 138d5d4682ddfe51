import type { ChartConfiguration } from 'chart.js';
import { REST_COLOR } from '../dashboard/colors';
import type { BarFigures } from './visit-figures';

/** Shares of the highest bar that leave no room for a number. */
const TOO_LOW = 0.07;

/** What is done and what is left, one bar for each member or team. */
export function teamChart(bars: BarFigures[], color: string): ChartConfiguration {
  const highest = Math.max(...bars.map(({ done, toDo }) => done + toDo));
  const part = (values: number[], backgroundColor: string, labelColor: string) => ({
    data: values,
    backgroundColor,
    maxBarThickness: 80,
    datalabels: {
      display: ({ dataIndex }: { dataIndex: number }) => values[dataIndex]! > highest * TOO_LOW,
      color: labelColor,
      font: { weight: 'bold' as const },
    },
  });
  return {
    type: 'bar',
    data: {
      // One word a line, so that names of neighbours don't meet.
      labels: bars.map(({ name }) => (name ?? '').split(' ')),
      datasets: [
        part(
          bars.map(({ done }) => done),
          color,
          '#fff',
        ),
        part(
          bars.map(({ toDo }) => toDo),
          REST_COLOR,
          '#13202c',
        ),
      ],
    },
    options: {
      events: [],
      scales: {
        x: { stacked: true, grid: { display: false }, ticks: { autoSkip: false, maxRotation: 0 } },
        y: { stacked: true, display: false },
      },
    },
  };
}
