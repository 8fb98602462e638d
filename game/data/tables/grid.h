#pragma once

#include <vector>

// A rectangle of cells, row after row.
template <class T>
class Grid {
public:
    Grid() = default;
    Grid(int rows, int columns) { Init(rows, columns); }

    void Init(int rows, int newColumns) {  // all cells are empty again
        columns = newColumns;
        items.assign(static_cast<std::size_t>(rows) * columns, T());
    }
    int get_Rows() const { return columns ? static_cast<int>(items.size()) / columns : 0; }
    int get_Columns() const { return columns; }

    T& At(int row, int column) { return items.at(static_cast<std::size_t>(row) * columns + column); }
    const T& At(int row, int column) const { return const_cast<Grid*>(this)->At(row, column); }

private:
    std::vector<T> items;
    int columns = 0;
};
