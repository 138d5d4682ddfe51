import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  DoughnutController,
  LinearScale,
  Tooltip,
} from 'chart.js';
import { TreemapController, TreemapElement } from 'chartjs-chart-treemap';
import datalabels from 'chartjs-plugin-datalabels';

Chart.register(ArcElement, DoughnutController, BarController, BarElement, CategoryScale, LinearScale, Tooltip);
Chart.register(TreemapController, TreemapElement, datalabels);

// A figure is there at once, and follows the text size that the user has set.
Chart.defaults.animation = false;
Chart.defaults.maintainAspectRatio = false;
Chart.defaults.font.family = getComputedStyle(document.body).fontFamily;
Chart.defaults.font.size = 0.8125 * parseFloat(getComputedStyle(document.documentElement).fontSize);
Chart.defaults.color = '#13202c';
Chart.defaults.set('plugins.datalabels', { display: false });

export { Chart };
