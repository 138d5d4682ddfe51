/*
 * Gathers the account entities in one map and passes them on, together with their enums, as the
 * public surface of this folder. A new entity needs an import, an entry in the map and a place in
 * the export list.
 */
import { Account } from './account.entity';
import { AccountTeamMember } from './account-team-member.entity';
import { Address } from './address.entity';
import { Contact } from './contact.entity';
import { Teammembers } from './teammembers.entity';
import { User } from './user.entity';

/** Keys are the display names of the tables; they are texts and survive minification. */
export const accountModels = {
  Account,
  AccountTeamMember,
  Address,
  Contact,
  Teammembers,
  User,
};

export { Account, AccountTeamMember, Address, Contact, Teammembers, User };
export {
  AccountLocalSegmentationThree,
  AccountStatus,
  OcfAccountType3,
  RegionOfSales,
  ShipToAccountType,
} from './account.enums';
export { ContactStatus, ContactUsage } from './contact.enums';
export { BusinessArea, isCoatings } from './user.enums';
