import { CapacitorDriver } from 'typeorm/browser/driver/capacitor/CapacitorDriver.js';

/** Stands in for TypeORM's own factory, which brings the drivers of a dozen other databases along. */
export class DriverFactory {
  create(dataSource) {
    return new CapacitorDriver(dataSource);
  }
}
