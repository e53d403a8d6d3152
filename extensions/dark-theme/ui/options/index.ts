/*
 * Starts the options page, which Body draws from startPage's props.
 */
import { startPage } from '../start-page.ts';
import { m } from '../tessaline/index.ts';
import { Body } from './body.ts';

void startPage((props) => m(Body, props));
