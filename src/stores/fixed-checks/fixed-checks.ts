export interface CheckQuestion {
  name: string;
  type: 'boolean';
  answer: boolean;
}

interface FixedCheck {
  type: number;
  /** In the list. */
  name: string;
  title?: string;
  questions?: CheckQuestion[];
}

const question = (name: string, answer: boolean): CheckQuestion => ({ name, type: 'boolean', answer });

/** Checks that every store gets. Their texts are the same in all languages; some have no questions yet. */
export const fixedChecks: FixedCheck[] = [
  {
    type: 1,
    name: 'General Checking',
    title: 'General Checking',
    questions: [
      question('Decorative overdoors qualified?', true),
      question('Certificate of authorization qualified?', true),
    ],
  },
  {
    type: 2,
    name: 'Main Shelf Checking',
    title: 'Mainshelf',
    questions: [
      question('Mandatory products on main shel qualified?', true),
      question('Are the prices of mandatory products qualified?', false),
      question('New product display status', false),
    ],
  },
  { type: 3, name: 'Tinting Machine Checking' },
  { type: 4, name: 'Display Incentive Promotion Checking' },
  { type: 5, name: 'Sell out Promotion checking' },
  { type: 6, name: 'Sell in Checking' },
];
