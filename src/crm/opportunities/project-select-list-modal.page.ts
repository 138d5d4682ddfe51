/*
 * Lets the user search the projects and pick one for whoever opened the modal. The picker takes
 * its rows from the page itself; a tap answers the reply, and closing ends it without an answer.
 */
import { Component, inject } from '@angular/core';
import type { Project } from '../../data/entities/projects';
import { ProjectService } from '../../services/specifications/project.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { reply } from '../../ui/overlay/reply';
import { PickerComponent } from '../../ui/pickers/picker.component';

@Component({
  selector: 'page-project-select-list-modal',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      title="projects.label"
      rowText="name"
      loadingText="projects.message.info.loadingMore"
      (picked)="onProjectSelect($event)"
      (closed)="reply.close()"
    />
  `,
})
export class ProjectSelectListModalPage extends SearchListModalBase<Project> {
  /**
   * Name and id can be null, so only the uuid is sure to identify the project.
   */
  readonly reply = reply<{ project_name: string | null; project_id: number | null; project_uuid: string }>();
  protected readonly dataSetService = inject(ProjectService);
  override dataSetLimit = 10;

  onProjectSelect({ name, id, uuid }: Project): Promise<void> {
    return this.reply.answer({ project_name: name, project_id: id, project_uuid: uuid });
  }
}
