import { PERMISSION_DENIED, POSITION_TIMED_OUT, POSITION_UNAVAILABLE, PositionError } from '../device-position';

const codes: Record<string, number> = {
  'OS-PLUG-GLOC-0003': PERMISSION_DENIED,
  'OS-PLUG-GLOC-0008': PERMISSION_DENIED,
  'OS-PLUG-GLOC-0010': POSITION_TIMED_OUT,
};

/** The browser numbers its errors 1 to 3, the devices have codes of their own. */
export function toPositionError(error: { code?: number | string; message?: string } | undefined): PositionError {
  const code = typeof error?.code === 'number' ? error.code : codes[error?.code ?? ''];
  return new PositionError(code ?? POSITION_UNAVAILABLE, error?.message ?? '');
}
