import { navigator } from '@/core/router/navigator';
import type { Routes } from '@/core/router/routes';

const idOf = (person: Routes['/user']): number => {
  if ('user' in person) return person.user.id;
  return 'user_id' in person ? person.user_id : person.videoModel_ExtInfo.user_id;
};

/** Goes to somebody's page. Nobody is behind a record without an id. */
export function openPerson(person: Routes['/user']): void {
  if (idOf(person) > 0) void navigator.push('/user', person);
}
