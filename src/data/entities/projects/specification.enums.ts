export enum SpecificationType {
  KIS = 2300001,
  NEN = 2300002,
  WARRANTY = 2300003,
  MAINTENANCE_SCHEME = 2300004,
  VISIT_REPORT = 2300005,
}

export enum SpecificationVersion {
  PS1 = 1,
  PS2 = 2,
}
