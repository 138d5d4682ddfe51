export abstract class PhoneDialler {
  abstract call(phoneNumber: string): Promise<void>;
}
