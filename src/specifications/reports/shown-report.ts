import { parseJson } from '../../core/json';
import type { Attachment } from '../../data/entities/tasks';
import { ApprovalStatus } from '../../data/entities/visits';
import { LOOKS, type ShownState } from '../../ui/state/shown-state';

const STATUS = 'stdlistitems.selectiondirectorderstatus';

const states: Partial<Record<number, ShownState>> = {
  [ApprovalStatus.OPEN]: { ...LOOKS.draft, text: `${STATUS}.open` },
  [ApprovalStatus.IN_APPROVAL]: { ...LOOKS.waiting, text: `${STATUS}.inApproval` },
  [ApprovalStatus.APPROVED]: { ...LOOKS.done, text: `${STATUS}.approved` },
  [ApprovalStatus.REJECTED]: { ...LOOKS.stopped, text: `${STATUS}.rejected` },
};

export interface ShownReport extends Pick<Attachment, 'id' | 'uuid' | 'title' | 'created_at' | 'approval_status_id'> {
  version: string | number | null;
  state: ShownState | null;
  isOpen: boolean;
  isDecided: boolean;
}

export function toShownReport(report: Attachment): ShownReport {
  const { id, uuid, title, created_at, approval_status_id } = report;
  return {
    ...{ id, uuid, title, created_at, approval_status_id },
    version: versionOf(report.metadata),
    state: states[approval_status_id!] ?? null,
    isOpen: approval_status_id === ApprovalStatus.OPEN,
    isDecided: approval_status_id === ApprovalStatus.APPROVED || approval_status_id === ApprovalStatus.REJECTED,
  };
}

/** Some servers send the list as a text within the list. */
function versionOf(metadata: unknown): string | number | null {
  const [only, ...others] = [metadata].flat();
  const isText = typeof only === 'string' && !others.length;
  const entries = [isText ? parseJson<unknown>(only, []) : metadata].flat() as ({ version?: number } | null)[];
  return entries.findLast(entry => entry?.version !== undefined)?.version ?? null;
}
