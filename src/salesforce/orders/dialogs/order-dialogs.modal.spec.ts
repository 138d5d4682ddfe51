/*
 * Opens the remarks, submit and approval dialogs on a test screen and works them by label and
 * button text, then checks the answers or the text shown. The approval test also supplies rows for
 * the dialog's query and joins to find.
 */
import { User } from '../../../data/entities/accounts';
import { StandardListItem } from '../../../data/entities/system';
import { Approval, ApprovalStepStatus } from '../../../data/entities/visits';
import { ModelClassName } from '../../../services/common/model-classes';
import { openScreen, rowsOf } from '../../../testing/screen';
import { AddRemarksModal } from './add-remarks.modal';
import { ApprovalStatusModal } from './approval-status.modal';
import { SubmitOrderPopover } from './submit-order.popover';

test('remarks are saved when there are any', async () => {
  const screen = await openScreen(AddRemarksModal, { inputs: { logistics_notes: 'Back door' } });
  await screen.fill('Delivery remarks', '');
  // With its one remark emptied the dialog has nothing to save; text in the other field makes the
  // button work again.
  await expect(screen.tap('Save')).rejects.toThrow('disabled');
  await screen.fill('Servicedesk remarks', 'Call first');
  await screen.tap('Save');
  expect(screen.answers).toEqual([{ logistics_notes: '', customer_support_notes: 'Call first' }]);
});

test('remarks of a closed order are only read', async () => {
  // There is a remark here, so it is the flag alone that disables saving.
  const screen = await openScreen(AddRemarksModal, { inputs: { logistics_notes: 'Back door', editableFields: false } });
  expect(screen.text()).toContain('Back door');
  await expect(screen.tap('Save')).rejects.toThrow('disabled');
});

test('submitting warns of empty remarks and is possible all the same', async () => {
  // The service desk notes are left out, so one of the two warnings has to show and the other must
  // not.
  const inputs = { orderNumber: 40, orderLogisticsNotes: 'Back door' };
  const screen = await openScreen(SubmitOrderPopover, { inputs });
  expect(screen.text()).toContain('The Service Desk remarks field is empty. Submit order #40?');
  expect(screen.text()).not.toContain('Delivery remarks');
  await screen.tap('Submit');
  expect(screen.answers).toEqual([{ submit: true }]);
});

test('the steps of an approval tell who decided and why', async () => {
  // Shared by the three approvals below. The last one replaces the type but keeps id 40, which
  // tests that a matching number is not enough.
  const step = { approvable_type: ModelClassName.DIRECT_ORDER, approvable_id: 40, approver_id: 8, deleted_at: null };
  const { NONE, REJECTED } = ApprovalStepStatus;
  const screen = await openScreen(ApprovalStatusModal, {
    inputs: { directOrderId: 40 },
    rows: [
      rowsOf(User, { id: 8, fullname: 'Ben Ray' }),
      rowsOf(StandardListItem, { id: NONE, value: 'None' }, { id: REJECTED, value: 'Rejected' }),
      rowsOf(Approval, { ...step, status_id: NONE, order: 0, created_at: '2024-01-15 12:00:00' }),
      rowsOf(Approval, { ...step, status_id: REJECTED, order: 1, comment: 'Too cheap' }),
      rowsOf(Approval, { ...step, approvable_type: ModelClassName.VISIT_PLAN, comment: 'Of a plan' }),
    ],
  });
  // The step with status NONE and order 0 reads as submitted, not by its list value 'None'.
  expect(screen.text()).toContain('Submitted 15-01-2024 12:00 Ben Ray');
  // The $ makes the rejected step the end of the text, so the visit plan's comment listed after it
  // would fail the test.
  expect(screen.text()).toMatch(/Rejected .* Ben Ray Too cheap$/);
});
