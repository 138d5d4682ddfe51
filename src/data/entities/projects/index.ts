import { Project } from './project.entity';

/** Keys are the display names of the tables; they are texts and survive minification. */
export const projectModels = { Project };

export { Project };
