import { GlobalBloc } from './global_bloc';
import { UserBloc } from './user_bloc';

/** The stores that live as long as the client. */
export const BlocObj = { global: new GlobalBloc(), user: new UserBloc() };
