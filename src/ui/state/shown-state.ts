import { alertCircle, checkmarkCircle, hourglass, pencil } from 'ionicons/icons';

/** How far something is: by icon, colour and word. */
export interface ShownState {
  icon?: string;
  color?: string;
  /** Translation key. */
  text: string;
}

export const LOOKS = {
  draft: { icon: pencil, color: '#9d9787' },
  waiting: { icon: hourglass, color: '#f8b94b' },
  done: { icon: checkmarkCircle, color: '#019a58' },
  stopped: { icon: alertCircle, color: '#db1f48' },
};
