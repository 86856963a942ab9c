import { fileLimit } from '../../src/backend/shared/protocol.ts';

/** Players say themselves whether they are there, as on the local backend. */
export const databaseRules = {
  rules: {
    presence: { $player: { '.read': 'auth != null', '.write': 'auth != null && auth.uid == $player' } },
  },
};

/** Pictures of drawings and groups depend on documents that may come later: a function of the project stores them. */
export const storageRules = `rules_version = '2';
service firebase.storage {
  match /b/{bucket}/o {
    match /{file=**} {
      allow get: if request.auth != null;
    }
    match /profile/avatar/{file} {
      allow write: if request.auth != null && file == request.auth.uid + '.png'
        && (request.resource == null || request.resource.size <= ${fileLimit});
    }
  }
}
`;
