import { setTimeout as wait } from 'node:timers/promises';
import { AccountService } from '../services/accounts/account.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { aLine, anOrder } from '../services/orders/testing';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

const unsynced = { id: undefined, created_at: undefined, updated_at: undefined };

/** The user goes on while his change is on its slow way up, and then its answer is lost. */
test.each(['crm', 'sfa'] as const)(
  '%s: a quantity changed during a slow upload whose answer is lost stays',
  async edition => {
    const app = await startDemo(edition, edition === 'crm' ? 'pieter' : 'khoa');
    await app.sync.synchroniseP();
    const [{ id: account_id }] = await app.get(AccountService).findLocalP();
    const [orders, lines, queue] = [
      app.get(DirectOrderService),
      app.get(DirectOrderProductService),
      app.get(JobQueueService),
    ];
    await orders.upsertLocalP(anOrder({ account_id, ...unsynced }));
    await lines.upsertLocalP(aLine('line', { ...unsynced, direct_order_id: undefined }));
    await app.jobs.singleEntitySync({ table: 'direct_orders', uuid: 'order' });
    expect(app.server('direct-order-products', 'line')).toBeTruthy();
    await wait(1100);
    await queue.update(lines, 'line', { quantity: 5 });
    app.switches.fault({ path: '/api/direct-order-products/*', method: 'PATCH', delay: 3500, loseAnswer: true });
    const sent = app.jobs.singleEntitySync({ table: 'direct_order_products', uuid: 'line' }).catch(() => 'failed');
    await wait(1200);
    await queue.update(lines, 'line', { quantity: 8 });
    expect(await sent).toBe('failed');
    await app.sync.synchroniseP();
    expect(await lines.findOneLocalP({ uuid: 'line' })).toMatchObject({ quantity: 8 });
    if (edition === 'crm') expect(app.server('direct-order-products', 'line')).toMatchObject({ quantity: 8 });
  },
);
