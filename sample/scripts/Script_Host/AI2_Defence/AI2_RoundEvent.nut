// From the second round on some start points are closed: the numbers in their names.
function RoundEvent_Func(round, closed) {
    if (round % 2 == 0) closed.push_back(2);
}
