// prettier-ignore
export const questionTypes = {
  text: 650001, bigText: 650002, number: 650003, quantity: 650004, currency: 650005, checkbox: 650006,
  singleChoice: 650007, multipleChoice: 650008, date: 650009, attachment: 650010, product: 650011, percentage: 650012,
  radio: 650013,
} as const;

/**
 * Shape of the entries of both surveys below. The type does not tie the optional fields to the
 * kind of question, so the compiler accepts a choice question without options or a date with a
 * unit.
 */
export interface Question {
  /**
   * Heading repeated on each question instead of a nested list. Questions of one section stand
   * next to each other in both surveys, so the order of the array also gives the order of the
   * sections.
   */
  section: string;
  /**
   * A key of questionTypes, not its number: 'radio' leads to 650013. As the type is derived from
   * that table, a key added there can be used here at once, and an unknown one does not compile.
   */
  type: keyof typeof questionTypes;
  question: string;
  /**
   * Written only where it is true; when left out it is undefined, so test it for truth and do not
   * compare it with false.
   */
  required?: boolean;
  /**
   * Given here only with quantity and percentage questions, such as 'facings' or '%'; the currency
   * and number questions have none.
   */
  unit?: string;
  /**
   * The answers to choose from, in the order written. Every singleChoice, multipleChoice and radio
   * question here has them, and no other type does.
   */
  options?: string[];
}

/** One question of every type. */
// prettier-ignore
export const storeCheck: Question[] = [
  { section: 'Shelf', type: 'quantity', question: 'How many facings do our products have?', unit: 'facings', required: true },
  { section: 'Shelf', type: 'percentage', question: 'What is our share of the paint shelf?', unit: '%' },
  { section: 'Shelf', type: 'attachment', question: 'Take a picture of the shelf' },
  { section: 'Shelf', type: 'checkbox', question: 'Are price tags on all products?', required: true },
  { section: 'Assortment', type: 'product', question: 'Which product sells best?' },
  { section: 'Assortment', type: 'multipleChoice', question: 'Which product groups does the store miss?', options: ['Waterproofing', 'Wood care', 'Putty', 'Tools', 'Decorative finishes', 'Floor coatings'] },
  { section: 'Assortment', type: 'currency', question: 'At what price does the store sell a 5 L can of wall paint?' },
  { section: 'Store', type: 'singleChoice', question: 'How old is the tinting machine?', options: ['No machine', 'Up to 3 years', '4 to 8 years', 'Older'], required: true },
  { section: 'Store', type: 'number', question: 'How many people work in the store?' },
  { section: 'Store', type: 'radio', question: 'Is the owner satisfied with deliveries?', options: ['Yes', 'Mostly', 'No'] },
  { section: 'Store', type: 'date', question: 'When was the last training?' },
  { section: 'Store', type: 'text', question: 'Which competitor visited last?' },
  { section: 'Store', type: 'bigText', question: 'What should we discuss next time?' },
];

// prettier-ignore
export const campaignCheck: Question[] = [
  { section: 'Display', type: 'checkbox', question: 'Is the display in place?', required: true },
  { section: 'Display', type: 'radio', question: 'Where does it stand?', options: ['Entrance', 'Paint aisle', 'Counter'] },
  { section: 'Display', type: 'quantity', question: 'How many cans are left on it?', unit: 'cans' },
  { section: 'Display', type: 'attachment', question: 'Take a picture of the display' },
  { section: 'Display', type: 'bigText', question: 'Remarks of the customer' },
];
