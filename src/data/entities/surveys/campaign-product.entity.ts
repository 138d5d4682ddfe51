import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'campaign_products' })
export class CampaignProduct extends BaseModel {
  table = 'campaign_products';

  @Column({ type: 'int' })
  campaign_id: number;

  @Column({ type: 'int' })
  product_id: number;

  @Column({ type: 'double', nullable: true })
  indicative_promotion_price: number | null;
}
